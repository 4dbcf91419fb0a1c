import type {CameraMedia} from '@platform/camera';
import type {ReactNode} from 'react';
import type {SignOn} from '@/actions/session/start_sign_on';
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

/** All screens, each with the properties that its opener passes. */
export interface ScreenProps {
    About: NoProps;
    AddReaction: {onEmojiPress: (emojiName: string) => void};
    AdvancedSettings: NoProps;
    AppForm: {form: AppFormRecord; call: AppCallRequest};
    Call: {
        /** The participant who is talking when the screen opens. */
        speakerId?: string;
    };
    CallOtherActions: NoProps;
    Camera: {stream: MediaStream; media: CameraMedia; onCapture: (file: File) => void};
    Channel: NoProps;
    ChannelAddMembers: NoProps;
    ChannelInfo: NoProps;
    ChannelMembers: NoProps;
    ChannelNotificationPreference: {channelId: string};
    ClearAfter: {
        initialDuration: CustomStatusDurationValue;
        /** The time that is offered with the duration "date and time". */
        initialExpiresAt: string;
        handleClearAfterClick: (duration: CustomStatusDurationValue, expiresAt: string) => void;
    };
    ClockDisplaySettings: NoProps;
    Code: {content: string; postId?: string};
    CreateChannel: {
        channelType?: 'O' | 'P';
        /** The sidebar category for the new channel. */
        categoryId?: string;
    };
    CustomStatus: NoProps;
    DisplaySettings: NoProps;
    EditChannel: NoProps;
    EditPost: {post: PostRecord};
    EditProfile: {
        /** How the screen was opened, which decides how it is closed. */
        commandType: 'Push' | 'ShowModal';
    };
    ErrorTeamsList: NoProps;
    ExpandedAnnouncementBanner: NoProps;
    ForgotPassword: NoProps;
    Gallery: {index: number; files: AnyFile[]};
    GlobalThreadOptions: {rootId: string};
    InteractiveDialog: NoProps;
    Login: NoProps;
    LoginOptions: NoProps;
    MFA: {
        loginId: string;
        password: string;
        /** Called after the sign-in. */
        goToChannel: () => void;
    };
    MainSidebar: NoProps;
    MoreChannels: {
        /** The sidebar category for the joined channel. */
        categoryId?: string;
    };
    MoreDirectMessages: NoProps;
    Notification: {notification: PushNotification};
    NotificationSettings: NoProps;
    NotificationSettingsAutoResponder: NoProps;
    NotificationSettingsEmail: NoProps;
    NotificationSettingsMentions: NoProps;
    NotificationSettingsMentionsKeywords: {keywords: string; onBack: (keywords: string) => void};
    NotificationSettingsMobile: NoProps;
    OptionsModal: {title?: string; subtitle?: string; items: OptionsModalItem[]; onCancelPress?: () => void};
    ParticipantsList: {userIds: readonly string[]; listTitle?: string};
    PerfMetrics: NoProps;
    Permalink: {focusedPostId: string; teamName: string};
    PinnedPosts: {currentChannelId: string};
    PluginInternal: {link: string};
    PostOptions: {
        post: PostRecord;
        /** The kind of list that shows the post. */
        location?: PostListLocation;
        /** Shows emoji for a quick reaction. */
        showAddReaction?: boolean;
    };
    ReactionList: {postId: string};
    RecentMentions: NoProps;
    SSO: {
        ssoType: SsoType;
        /** The attempt that has started with the tap, or else the screen starts one. */
        signOn?: SignOn;
    };
    SavedPosts: NoProps;
    Search: {initialValue?: string};
    SelectServer: {
        /** Whether the user can change the server's address. */
        allowOtherServers: boolean;
    };
    SelectTeam: {
        /** The server's address without its protocol, shown with each team. */
        currentUrl?: string;
        /** Whether this replaces the main screen, because the user has no team. */
        userWithoutTeams?: boolean;
    };
    SelectTimezone: {
        selectedTimezone: string;
        /** Called only if the user selects a time zone. */
        onBack: (timezone: string) => void;
    };
    SelectorScreen: {
        isMultiselect: boolean;
        /** Whether the user can remove what is selected without choosing something else. */
        isRemovable: boolean;
        selected: readonly Choice[];
    };
    Settings: NoProps;
    SettingsSidebar: NoProps;
    SidebarSettings: NoProps;
    SlideUp: Omit<SlideUpPanelProps, 'ref' | 'onRequestClose'>;
    Table: {
        postId?: string;
        renderRows: () => ReactNode;
        tableWidth: number;
        /** Makes the table as wide as the screen, instead of `tableWidth`. */
        renderAsFlex: boolean;
    };
    TermsOfService: {closeButton?: GlyphName; isSystemAdmin: boolean};
    ThemeSettings: NoProps;
    Thread: {channelId: string; rootId: string};
    ThreadFollow: {rootId: string};
    TimezoneSettings: NoProps;
    UserProfile: {userId: string};
}

type NoProps = Record<never, never>;

export interface OptionsModalItem {
    action?: () => void;
    text: string;
    icon?: GlyphName;
    /** An element in place of the icon. */
    leading?: ReactNode;
    isSelected?: boolean;
    tone?: 'danger';
    testID?: string;
}

export type ScreenId = keyof ScreenProps;
