/*
 * Supplies a table of default settings and derives two values from a config: the version string
 * and the file size limit in bytes. The defaults are all strings, numbers and booleans included,
 * so code that calculates with a setting has to convert it first. Both functions read the config
 * passed to them and remember nothing, so a changed setting counts from the next call on; the API
 * middleware, for example, computes the version anew for its header. `Db.config` starts as an
 * empty object, so settings can be undefined: `join` then leaves that part of the version empty,
 * and the size limit has a fallback.
 */
import type {ClientConfig} from '@/model/server';

/** The settings of a new server, which clients load from "/config/client". */
export const DEFAULT_CONFIG: ClientConfig = {
    SiteName: 'Halvane',
    SiteURL: '',
    Version: '6.3.0',
    BuildNumber: '6.3.0',
    BuildHash: '5b1f6e0c9d2a47d38e6f1b7a4c0d9e82f3a6b517',
    BuildDate: 'Tue Jan 11 09:42:18 UTC 2022',
    SQLDriverName: 'memory',
    DiagnosticId: '',
    DiagnosticsEnabled: 'false',
    EnableDeveloper: 'false',

    EnableSignInWithEmail: 'true',
    EnableSignInWithUsername: 'true',
    EnableLdap: 'false',
    LdapLoginFieldName: '',
    EnableSaml: 'false',
    SamlLoginButtonText: 'SAML',
    EnableSignUpWithGitLab: 'false',
    EnableSignUpWithGoogle: 'false',
    EnableSignUpWithOffice365: 'false',
    EnableSignUpWithOpenId: 'false',
    ExtendSessionLengthWithActivity: 'true',
    EnableCustomTermsOfService: 'false',
    CustomTermsOfServiceReAcceptancePeriod: '365',

    DefaultTheme: 'denim',
    EnableThemeSelection: 'true',
    AllowCustomThemes: 'true',
    TeammateNameDisplay: 'full_name',
    LockTeammateNameDisplay: 'false',
    ShowFullName: 'true',
    ShowEmailAddress: 'true',
    ExperimentalTimezone: 'true',
    EnableCustomUserStatuses: 'true',
    EnableBanner: 'false',
    BannerText: '',
    BannerColor: '#f2a93b',
    BannerTextColor: '#333333',
    AllowBannerDismissal: 'true',
    HelpLink: 'https://help.example.org',
    SupportEmail: 'support@example.org',
    TermsOfServiceLink: 'https://example.org/terms',
    PrivacyPolicyLink: 'https://example.org/privacy',

    EnableLegacySidebar: 'false',
    ExperimentalChannelSidebarOrganization: 'default_on',
    ExperimentalViewArchivedChannels: 'true',
    ExperimentalSharedChannels: 'true',
    ExperimentalTownSquareIsReadOnly: 'false',
    ExperimentalPrimaryTeam: '',
    ExperimentalHideTownSquareinLHS: 'false',
    RestrictDirectMessage: 'any',

    MaxPostSize: '16383',
    AllowEditPost: 'always',
    PostEditTimeLimit: '-1',
    EnableLinkPreviews: 'true',
    EnableCustomEmoji: 'true',
    EnablePostUsernameOverride: 'true',
    EnablePostIconOverride: 'true',
    EnableConfirmNotificationsToChannel: 'true',
    MinimumHashtagLength: '3',
    CustomUrlSchemes: '',
    CollapsedThreads: 'default_off',
    FeatureFlagCollapsedThreads: 'true',

    EnableFileAttachments: 'true',
    EnableMobileFileUpload: 'true',
    EnableMobileFileDownload: 'true',
    EnablePublicLink: 'true',
    MaxFileSize: String(100 * 1024 * 1024),

    EnableReliableWebSockets: 'true',
    WebsocketURL: '',
    EnableUserTypingMessages: 'true',
    TimeBetweenUserTypingUpdatesMilliseconds: '5000',
    MaxNotificationsPerChannel: '1000',
    SendPushNotifications: 'true',
    SendEmailNotifications: 'true',
    EnableEmailBatching: 'true',
    ExperimentalEnableAutomaticReplies: 'true',

    FeatureFlagAppsEnabled: 'true',
    FeatureFlagCallsMobile: 'true',
};

/**
 * The version in the header "X-Version-Id" and in the "hello" event, such as "6.3.0.6.3.0.5b1f6e.true". Each build has
 * its own.
 */
export const getVersionId = ({Version, BuildNumber, BuildHash}: ClientConfig): string =>
    [Version, BuildNumber, BuildHash, 'true'].join('.');

/**
 * Applies only if the config gives no usable number. It equals 52428800 bytes, half of what
 * `DEFAULT_CONFIG` sets.
 */
const DEFAULT_MAX_FILE_BYTES = 50 * 1024 * 1024;

/**
 * The setting is a string, so '104857600' becomes 104857600. A missing or non-numeric value gives
 * NaN, and '' or '0' gives 0; `||` replaces all of these with the default, so 0 can't be used to
 * forbid files. With `??`, NaN and 0 would get through.
 */
export const getMaxFileBytes = ({MaxFileSize}: ClientConfig): number => Number(MaxFileSize) || DEFAULT_MAX_FILE_BYTES;
