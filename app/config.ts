import type {MessageId} from '@/i18n/messages';

/** A link that is added to every profile. Its URL can contain the placeholders "{email}" and "{username}". */
export interface ProfileLink {
    /** Only entries of the type "link" can be tapped. */
    type: string;
    url: string;
    defaultMessage: string;
    textId?: MessageId;
    /** The name of one of the app's pictograms. */
    icon: string;
    iconSize?: number;
}

/** The settings of this build. Users and servers can't change them. */
export const BuildConfig = {
    /** The app is served from the chat server's own origin. */
    DefaultServerUrl: globalThis.location?.origin ?? '',
    /** Connects to the default server, and offers no other. */
    AutoSelectServerUrl: true,
    /** Ways to sign in that the list of login options leaves out. */
    HideEmailLoginExperimental: true,
    HideGitLabLoginExperimental: false,
    HideLDAPLoginExperimental: false,
    HideSAMLLoginExperimental: false,
    HideO365LoginExperimental: false,
    /** Added to every request. They override headers with the same name. */
    CustomRequestHeaders: {} as Record<string, string>,
    /** Whether crash reports are sent to Sentry, and the address (DSN) of the project there. */
    SentryEnabled: false,
    SentryDsnAndroid: '',
    /** The write key of a source in RudderStack, for analytics, and the https address of its data plane. */
    RudderApiKey: '',
    RudderDataPlaneUrl: '',
    /** Rows in the advanced settings for developers. */
    ShowSentryDebugOptions: false,
    ShowPerformanceMarkers: false,
    /** The sections of a search in the channel sidebar, in order. By default, all of them. */
    DrawerSearchOrder: undefined as string[] | undefined,
    ExperimentalProfileLinks: undefined as ProfileLink[] | undefined,
    /** Whether URLs in the texts of links are shown in the standard form, and not as they were written. */
    ExperimentalNormalizeMarkdownLinks: false,
    /** The pages that the "About" screen links to. */
    TermsOfServiceURL: 'https://example.org/corvantis/terms',
    PrivacyPolicyURL: 'https://example.org/corvantis/privacy',
    MobileNoticeURL: 'https://example.org/corvantis/notice',
    PlatformNoticeURL: 'https://example.org/halvane/notice',
    /** The page that lists the supported versions of the server. */
    ServerLifecycleURL: 'https://example.org/halvane/release-lifecycle',
};
