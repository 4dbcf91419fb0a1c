import type {ComponentType, ReactNode} from 'react';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import type {SlideUpPanelProps} from '@/components/slide_up_panel/slide_up_panel';
import type {AppCallRequest, AppFormRecord} from '@/model/apps/types';
import type {AnyFile} from '@/model/files/files';
import type {Choice} from '@/model/forms/fields';
import type {PushNotification} from '@/model/notifications';
import type {PostListLocation} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import type {CustomStatusDurationValue} from '@/model/users/custom_status';
import type {SsoType} from '@/model/users/sign_on_providers';

/**
 * Every screen there is, with what its opener gives it. A screen that takes nothing has `NoProps`; the properties of
 * screens that are still to come are filled in with them.
 */
export interface ScreenProps {
    About: NoProps;
    AddReaction: {onEmojiPress: (emojiName: string) => void};
    AdvancedSettings: NoProps;
    AppForm: {form: AppFormRecord; call: AppCallRequest};
    Call: NoProps;
    CallOtherActions: AnyProps;
    Channel: {disableTermsModal?: boolean; isSearchVisible?: boolean};
    ChannelAddMembers: NoProps;
    ChannelInfo: NoProps;
    ChannelMembers: NoProps;
    ChannelNotificationPreference: {channelId: string};
    ClearAfter: {
        initialDuration: CustomStatusDurationValue;
        /** The time is empty unless the user chose one. */
        handleClearAfterClick: (duration: CustomStatusDurationValue, expiresAt: string) => void;
    };
    Code: {content: string};
    CreateChannel: {channelType?: 'O' | 'P'; categoryId?: string};
    CustomStatus: NoProps;
    DisplaySettings: NoProps;
    EditChannel: NoProps;
    EditPost: {post: PostRecord};
    EditProfile: {commandType: 'Push' | 'ShowModal'};
    ErrorTeamsList: NoProps;
    ExpandedAnnouncementBanner: NoProps;
    ForgotPassword: NoProps;
    Gallery: {index: number; files: AnyFile[]};
    GlobalThreadOptions: {rootId: string};
    InteractiveDialog: NoProps;
    Login: NoProps;
    LoginOptions: NoProps;
    MFA: {loginId: string; password: string; goToChannel: () => void};
    MainSidebar: NoProps;
    MoreChannels: {categoryId?: string};
    MoreDirectMessages: NoProps;
    Notification: {notification: PushNotification};
    NotificationSettings: NoProps;
    NotificationSettingsAutoResponder: NoProps;
    NotificationSettingsEmail: NoProps;
    NotificationSettingsMentions: NoProps;
    NotificationSettingsMobile: NoProps;
    OptionsModal: {title?: string; subtitle?: string; items: OptionsModalItem[]; onCancelPress?: () => void};
    ParticipantsList: {userIds: readonly string[]; listTitle?: string};
    PerfMetrics: NoProps;
    Permalink: {focusedPostId: string; teamName: string};
    PinnedPosts: {currentChannelId: string};
    PluginInternal: {link: string};
    PostOptions: {post: PostRecord; location?: PostListLocation; showAddReaction?: boolean};
    ReactionList: {postId: string};
    RecentMentions: NoProps;
    SSO: {ssoType: SsoType};
    SavedPosts: NoProps;
    Search: {initialValue?: string};
    SelectServer: {allowOtherServers: boolean};
    SelectTeam: {currentUrl?: string; userWithoutTeams?: boolean};
    SelectTimezone: {selectedTimezone: string; onBack: (timezone: string) => void};
    SelectorScreen: {
        /** "users", "channels" or "dynamic"; without one, the options are all there are. */
        dataSource?: string;
        options?: readonly Choice[];
        getDynamicOptions?: (query: string) => Promise<{data?: readonly Choice[]; error?: unknown}>;
        isMultiselect: boolean;
        selected: readonly Choice[];
        onSelect: (choices: Choice[]) => void;
    };
    Settings: NoProps;
    SettingsSidebar: NoProps;
    SlideUp: Omit<SlideUpPanelProps, 'onRequestClose' | 'ref'>;
    Table: {renderRows: () => ReactNode; tableWidth: number; renderAsFlex: boolean};
    TermsOfService: {closeButton?: GlyphName; isSupportedServer: boolean; isSystemAdmin: boolean};
    ThemeSettings: NoProps;
    Thread: {channelId: string; rootId: string};
    ThreadFollow: {rootId: string};
    TimezoneSettings: NoProps;
    UserProfile: {userId: string};
}

type NoProps = Record<never, never>;
type AnyProps = Record<string, unknown>;

export interface OptionsModalItem {
    action?: () => void;
    text: string;
    icon?: GlyphName;
    tone?: 'danger';
    testID?: string;
}

export type ScreenId = keyof ScreenProps;

/**
 * Where each screen is found: its module exports the component under the screen's own name. The build puts screens that
 * are opened one after another into one file.
 */
export const screens: {[N in ScreenId]?: () => Promise<Record<N, ComponentType<ScreenProps[N]>>>} = {
    About: () => import('@/screens/about/about'),
    AddReaction: () => import('@/screens/add_reaction/add_reaction'),
    AdvancedSettings: () => import('@/screens/settings/advanced_settings'),
    AppForm: () => import('@/screens/app_form/app_form'),
    Channel: () => import('@/screens/channel/channel'),
    ChannelAddMembers: () => import('@/screens/channel_members/channel_add_members'),
    ChannelInfo: () => import('@/screens/channel_info/channel_info'),
    ChannelMembers: () => import('@/screens/channel_members/channel_members'),
    ChannelNotificationPreference: () => import('@/screens/channel_info/channel_notification_preference'),
    ClearAfter: () => import('@/screens/custom_status/clear_after'),
    Code: () => import('@/screens/code/code'),
    CreateChannel: () => import('@/screens/edit_channel/create_channel'),
    CustomStatus: () => import('@/screens/custom_status/custom_status'),
    DisplaySettings: () => import('@/screens/settings/display/display_settings'),
    EditChannel: () => import('@/screens/edit_channel/edit_channel'),
    EditPost: () => import('@/screens/edit_post/edit_post'),
    EditProfile: () => import('@/screens/edit_profile/edit_profile'),
    ErrorTeamsList: () => import('@/screens/error_teams_list/error_teams_list'),
    ExpandedAnnouncementBanner: () => import('@/screens/expanded_announcement_banner/expanded_announcement_banner'),
    ForgotPassword: () => import('@/screens/forgot_password/forgot_password'),
    Gallery: () => import('@/screens/gallery/gallery'),
    GlobalThreadOptions: () => import('@/screens/thread/global_thread_options'),
    InteractiveDialog: () => import('@/screens/interactive_dialog/interactive_dialog'),
    Login: () => import('@/screens/login/login'),
    LoginOptions: () => import('@/screens/login_options/login_options'),
    MainSidebar: () => import('@/screens/main_sidebar/main_sidebar'),
    MFA: () => import('@/screens/mfa/mfa'),
    MoreChannels: () => import('@/screens/more_channels/more_channels'),
    MoreDirectMessages: () => import('@/screens/more_direct_messages/more_direct_messages'),
    Notification: () => import('@/screens/notification/notification'),
    NotificationSettings: () => import('@/screens/settings/notifications/notification_settings'),
    NotificationSettingsAutoResponder: () =>
        import('@/screens/settings/notifications/notification_settings_auto_responder'),
    NotificationSettingsEmail: () => import('@/screens/settings/notifications/notification_settings_email'),
    NotificationSettingsMentions: () => import('@/screens/settings/notifications/notification_settings_mentions'),
    NotificationSettingsMobile: () => import('@/screens/settings/notifications/notification_settings_mobile'),
    OptionsModal: () => import('@/screens/options_modal/options_modal'),
    ParticipantsList: () => import('@/screens/thread/participants_list'),
    Permalink: () => import('@/screens/permalink/permalink'),
    PinnedPosts: () => import('@/screens/result_lists/result_lists'),
    RecentMentions: () => import('@/screens/result_lists/result_lists'),
    SavedPosts: () => import('@/screens/result_lists/result_lists'),
    Search: () => import('@/screens/search/search'),
    PerfMetrics: () => import('@/screens/perf_metrics/perf_metrics'),
    PluginInternal: () => import('@/screens/plugin_internal/plugin_internal'),
    PostOptions: () => import('@/screens/post_options/post_options'),
    ReactionList: () => import('@/screens/reaction_list/reaction_list'),
    SelectServer: () => import('@/screens/select_server/select_server'),
    SelectTeam: () => import('@/screens/select_team/select_team'),
    SelectTimezone: () => import('@/screens/settings/display/select_timezone'),
    SelectorScreen: () => import('@/screens/selector_screen/selector_screen'),
    Settings: () => import('@/screens/settings/settings'),
    SettingsSidebar: () => import('@/screens/settings_sidebar/settings_sidebar'),
    SlideUp: () => import('@/screens/slide_up/slide_up'),
    SSO: () => import('@/screens/sso/sso'),
    Table: () => import('@/screens/table/table'),
    TermsOfService: () => import('@/screens/terms_of_service/terms_of_service'),
    ThemeSettings: () => import('@/screens/settings/display/theme_settings'),
    Thread: () => import('@/screens/thread/thread'),
    ThreadFollow: () => import('@/screens/thread/thread_follow'),
    TimezoneSettings: () => import('@/screens/settings/display/timezone_settings'),
    UserProfile: () => import('@/screens/user_profile/user_profile'),
};
