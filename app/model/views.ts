/* Values that several screens share. The heights and sizes have no effect: the style sheets have their own. */

export const NotificationLevels = {DEFAULT: 'default', ALL: 'all', MENTION: 'mention', NONE: 'none'} as const;
export const SidebarSectionTypes = {
    UNREADS: 'unreads',
    FAVORITE: 'favorite',
    PUBLIC: 'public',
    PRIVATE: 'private',
    DIRECT: 'direct',
    RECENT_ACTIVITY: 'recent',
    ALPHA: 'alpha',
} as const;
export const INDICATOR_BAR_HEIGHT = 38;
/** A message that notifies more members than this needs a confirmation. */
export const NOTIFY_ALL_MEMBERS = 5;

export const ViewTypes = {
    /** Kinds of single sign-on. */
    GITLAB: 'GITLAB',
    GOOGLE: 'GOOGLE',
    OFFICE365: 'OFFICE365',
    OPENID: 'OPENID',
    SAML: 'SAML',
    PORTRAIT: 'PORTRAIT',
    LANDSCAPE: 'LANDSCAPE',
    /** The oldest supported server version. */
    RequiredServer: {FULL_VERSION: '5.37.0', MAJOR_VERSION: 5, MIN_VERSION: 37, PATCH_VERSION: 0},
    /** The numbers of posts and threads in a page. */
    POST_VISIBILITY_CHUNK_SIZE: 60,
    CRT_CHUNK_SIZE: 30,
    /** Names of preferences. */
    FEATURE_TOGGLE_PREFIX: 'feature_enabled_',
    EMBED_PREVIEW: 'embed_preview',
    LINK_PREVIEW_DISPLAY: 'link_previews',
    MIN_CHANNELNAME_LENGTH: 2,
    MAX_CHANNELNAME_LENGTH: 64,
    ANDROID_TOP_LANDSCAPE: 46,
    ANDROID_TOP_PORTRAIT: 56,
    STATUS_BAR_HEIGHT: 20,
    PROFILE_PICTURE_SIZE: 32,
    PROFILE_PICTURE_EMOJI_SIZE: 28,
    /** The kinds of options that a select field loads from the server. */
    DATA_SOURCE_USERS: 'users',
    DATA_SOURCE_CHANNELS: 'channels',
    DATA_SOURCE_DYNAMIC: 'dynamic',
    NotificationLevels,
    SidebarSectionTypes,
    INDICATOR_BAR_HEIGHT,
    AVATAR_LIST_PICTURE_SIZE: 24,
} as const;
