import type {MessageId} from '@/i18n/messages';

/** A row of every profile that leads to a page about its user, whom "{email}" and "{username}" stand for. */
export interface ProfileLink {
    /** Only a "link" leads anywhere. */
    type: string;
    url: string;
    defaultMessage: string;
    textId?: MessageId;
    /** The name of one of the app's pictograms. */
    icon: string;
    iconSize?: number;
}

/** What a build decides for everyone who uses it. */
export const BuildConfig = {
    /** The app is served from the chat server's own origin. */
    DefaultServerUrl: globalThis.location?.origin ?? '',
    AutoSelectServerUrl: true,
    HideEmailLoginExperimental: true,
    HideGitLabLoginExperimental: false,
    HideLDAPLoginExperimental: false,
    HideSAMLLoginExperimental: false,
    HideO365LoginExperimental: false,
    /** Laid over the headers of every request. */
    CustomRequestHeaders: {} as Record<string, string>,
    /** Crash reports, and where they go. */
    SentryEnabled: false,
    SentryDsnAndroid: '',
    /** The key to a service that counts how the app is used. */
    RudderApiKey: '',
    /** Rows in the advanced settings, for those who work on the app. */
    ShowSentryDebugOptions: false,
    ShowPerformanceMarkers: false,
    /** The sections of a search in the drawer, by their names; all in their usual order when left out. */
    DrawerSearchOrder: undefined as string[] | undefined,
    ExperimentalProfileLinks: undefined as ProfileLink[] | undefined,
    /** Links in messages are shown without what makes no difference to where they lead. */
    ExperimentalNormalizeMarkdownLinks: false,
    /** Pages about the app, for its users to open. */
    TermsOfServiceURL: 'https://example.org/corvantis/terms',
    PrivacyPolicyURL: 'https://example.org/corvantis/privacy',
    MobileNoticeURL: 'https://example.org/corvantis/notice',
    PlatformNoticeURL: 'https://example.org/halvane/notice',
    /** Which versions of the server are still looked after. */
    ServerLifecycleURL: 'https://example.org/halvane/release-lifecycle',
};
