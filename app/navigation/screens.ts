import type {ComponentType} from 'react';
import type {GlyphName} from '@/components/icon_glyphs';
import type {SlideUpPanelProps} from '@/components/slide_up_panel/slide_up_panel';
import type {AppCallRecord, AppFormRecord} from '@/model/apps/types';
import type {SsoType} from '@/model/users/sign_on_providers';

/**
 * Every screen there is, with what its opener gives it. A screen that takes nothing has `NoProps`; the properties of
 * screens that are still to come are filled in with them.
 */
export interface ScreenProps {
    About: NoProps;
    AddReaction: AnyProps;
    AdvancedSettings: NoProps;
    AppForm: {form: AppFormRecord; call: AppCallRecord};
    Call: NoProps;
    CallOtherActions: AnyProps;
    Channel: {disableTermsModal?: boolean; isSearchVisible?: boolean};
    ChannelAddMembers: NoProps;
    ChannelInfo: AnyProps;
    ChannelMembers: NoProps;
    ChannelNotificationPreference: AnyProps;
    ClearAfter: AnyProps;
    ClockDisplaySettings: NoProps;
    Code: {content: string};
    CreateChannel: AnyProps;
    CustomStatus: NoProps;
    DisplaySettings: NoProps;
    EditChannel: NoProps;
    EditPost: AnyProps;
    EditProfile: AnyProps;
    ErrorTeamsList: NoProps;
    ExpandedAnnouncementBanner: NoProps;
    ForgotPassword: NoProps;
    Gallery: AnyProps;
    GlobalThreadOptions: AnyProps;
    InteractiveDialog: AnyProps;
    Login: NoProps;
    LoginOptions: NoProps;
    MFA: {loginId: string; password: string; goToChannel: () => void};
    MainSidebar: NoProps;
    MoreChannels: AnyProps;
    MoreDirectMessages: NoProps;
    Notification: {notification: unknown};
    NotificationSettings: NoProps;
    NotificationSettingsAutoResponder: AnyProps;
    NotificationSettingsEmail: AnyProps;
    NotificationSettingsMentions: AnyProps;
    NotificationSettingsMentionsKeywords: AnyProps;
    NotificationSettingsMobile: AnyProps;
    OptionsModal: {title?: string; subtitle?: string; items: OptionsModalItem[]; onCancelPress?: () => void};
    ParticipantsList: AnyProps;
    PerfMetrics: NoProps;
    Permalink: AnyProps;
    PinnedPosts: AnyProps;
    PluginInternal: {link: string};
    PostOptions: AnyProps;
    ReactionList: AnyProps;
    RecentMentions: NoProps;
    SSO: {ssoType: SsoType};
    SavedPosts: NoProps;
    Search: {initialValue?: string};
    SelectServer: {allowOtherServers: boolean};
    SelectTeam: {currentUrl?: string; userWithoutTeams?: boolean};
    SelectTimezone: AnyProps;
    SelectorScreen: AnyProps;
    Settings: NoProps;
    SettingsSidebar: NoProps;
    SidebarSettings: NoProps;
    SlideUp: Omit<SlideUpPanelProps, 'onRequestClose' | 'ref'>;
    Table: AnyProps;
    TermsOfService: {closeButton?: GlyphName; isSupportedServer: boolean; isSystemAdmin: boolean};
    ThemeSettings: NoProps;
    Thread: AnyProps;
    ThreadFollow: AnyProps;
    TimezoneSettings: NoProps;
    UserProfile: AnyProps;
}

type NoProps = Record<never, never>;
type AnyProps = Record<string, unknown>;

export interface OptionsModalItem {
    action?: () => void;
    text: string;
    icon?: GlyphName;
    iconStyle?: {color: string};
    textStyle?: {color: string};
    testID?: string;
}

export type ScreenId = keyof ScreenProps;

/**
 * Where each screen is found: its module exports the component under the screen's own name. The build puts screens that
 * are opened one after another into one file.
 */
export const screens: {[N in ScreenId]?: () => Promise<Record<N, ComponentType<ScreenProps[N]>>>} = {
    About: () => import('@/screens/about/about'),
    Channel: () => import('@/screens/channel/channel'),
    Code: () => import('@/screens/code/code'),
    ErrorTeamsList: () => import('@/screens/error_teams_list/error_teams_list'),
    ForgotPassword: () => import('@/screens/forgot_password/forgot_password'),
    Login: () => import('@/screens/login/login'),
    LoginOptions: () => import('@/screens/login_options/login_options'),
    MFA: () => import('@/screens/mfa/mfa'),
    MainSidebar: () => import('@/screens/main_sidebar/main_sidebar'),
    OptionsModal: () => import('@/screens/options_modal/options_modal'),
    PerfMetrics: () => import('@/screens/perf_metrics/perf_metrics'),
    SSO: () => import('@/screens/sso/sso'),
    SelectServer: () => import('@/screens/select_server/select_server'),
    SettingsSidebar: () => import('@/screens/settings_sidebar/settings_sidebar'),
    SlideUp: () => import('@/screens/slide_up/slide_up'),
    TermsOfService: () => import('@/screens/terms_of_service/terms_of_service'),
};
