/*
 * Names the preferences that the app uses and finds them in a flat map. The map's keys join
 * category and name, so one preference is a direct lookup, while a whole category is found by
 * scanning the keys for its prefix. Writers and readers must build keys with the same helpers, or
 * lookups miss without an error.
 */
import {THEMES} from '@/model/themes/themes';

/**
 * The value is a text even for times, numbers and flags, so callers compare with 'true' or convert
 * it.
 */
export interface PreferenceRecord {
    user_id: string;
    category: string;
    name: string;
    value: string;
}

/** The categories, names and values of preferences. */
export const Preferences = {
    CATEGORY_CHANNEL_OPEN_TIME: 'channel_open_time',
    CATEGORY_CHANNEL_APPROXIMATE_VIEW_TIME: 'channel_approximate_view_time',
    CATEGORY_DIRECT_CHANNEL_SHOW: 'direct_channel_show',
    CATEGORY_GROUP_CHANNEL_SHOW: 'group_channel_show',
    CATEGORY_FLAGGED_POST: 'flagged_post',
    CATEGORY_FAVORITE_CHANNEL: 'favorite_channel',
    CATEGORY_AUTO_RESET_MANUAL_STATUS: 'auto_reset_manual_status',
    CATEGORY_NOTIFICATIONS: 'notifications',
    COLLAPSED_REPLY_THREADS: 'collapsed_reply_threads',
    COLLAPSED_REPLY_THREADS_OFF: 'off',
    COLLAPSED_REPLY_THREADS_ON: 'on',
    COLLAPSED_REPLY_THREADS_FALLBACK_DEFAULT: 'off',
    COMMENTS: 'comments',
    COMMENTS_ANY: 'any',
    COMMENTS_ROOT: 'root',
    COMMENTS_NEVER: 'never',
    EMAIL: 'email',
    EMAIL_INTERVAL: 'email_interval',
    INTERVAL_FIFTEEN_MINUTES: 900,
    INTERVAL_HOUR: 3600,
    INTERVAL_IMMEDIATE: 30,
    CATEGORY_EMOJI: 'emoji',
    EMOJI_SKINTONE: 'emoji_skintone',
    CATEGORY_CUSTOM_STATUS: 'custom_status',
    NAME_CUSTOM_STATUS_TUTORIAL_STATE: 'custom_status_tutorial_state',
    NAME_RECENT_CUSTOM_STATUSES: 'recent_custom_statuses',
    CUSTOM_STATUS_MODAL_VIEWED: 'custom_status_modal_viewed',
    LIMIT_VISIBLE_DMS_GMS: 'limit_visible_dms_gms',
    INTERVAL_NEVER: 0,
    INTERVAL_NOT_SET: -1,
    CATEGORY_DISPLAY_SETTINGS: 'display_settings',
    NAME_NAME_FORMAT: 'name_format',
    DISPLAY_PREFER_NICKNAME: 'nickname_full_name',
    DISPLAY_PREFER_FULL_NAME: 'full_name',
    DISPLAY_PREFER_USERNAME: 'username',
    MENTION_KEYS: 'mention_keys',
    USE_MILITARY_TIME: 'use_military_time',
    CATEGORY_SIDEBAR_SETTINGS: 'sidebar_settings',
    CHANNEL_SIDEBAR_ORGANIZATION: 'channel_sidebar_organization',
    CHANNEL_SIDEBAR_AUTOCLOSE_DMS: 'close_unused_direct_messages',
    AUTOCLOSE_DMS_ENABLED: 'after_seven_days',
    CATEGORY_ADVANCED_SETTINGS: 'advanced_settings',
    ADVANCED_FILTER_JOIN_LEAVE: 'join_leave',
    ADVANCED_CODE_BLOCK_ON_CTRL_ENTER: 'code_block_ctrl_enter',
    ADVANCED_SEND_ON_CTRL_ENTER: 'send_on_ctrl_enter',
    TEAMS_ORDER: 'teams_order',
    CATEGORY_THEME: 'theme',
    THEMES,
} as const;

/**
 * Keys come from `getPreferenceKey`. They leave out the user, so a map can hold the preferences of
 * one user only; those of a second would overwrite them.
 */
export type PreferenceMap = Record<string, PreferenceRecord>;

/**
 * For example, 'channel_open_time' and the channel id 'c' give 'channel_open_time--c'.
 */
export const getPreferenceKey = (category: string, name: string): string => `${category}--${name}`;

/**
 * Gives the key under which a record belongs in a `PreferenceMap`.
 */
export const toPreferenceKey = ({category, name}: PreferenceRecord): string => getPreferenceKey(category, name);

/** The preferences of a category as a list of names and records. */
export const getPreferencesWithNames = (
    preferences: PreferenceMap,
    category: string,
): Array<[name: string, record: PreferenceRecord]> => {
    // An empty name leaves the prefix with its separator, such as 'emoji--'. Without the
    // separator, a search for 'emoji' would also match keys that begin with 'emoji_skintone'.
    const prefix = getPreferenceKey(category, '');
    // The name is cut from the key by length rather than split at the separator, so a name that
    // itself contains '--' stays whole.
    return Object.entries(preferences)
        .filter(([key]) => key.startsWith(prefix))
        .map(([key, record]) => [key.slice(prefix.length), record]);
};

/** The preferences of a category by their names. */
export const getPreferencesByCategory = (preferences: PreferenceMap, category: string): Map<string, PreferenceRecord> =>
    new Map(getPreferencesWithNames(preferences, category));
