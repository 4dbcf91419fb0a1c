const POST_TYPES = {
    CHANNEL_DELETED: 'system_channel_deleted',
    CHANNEL_UNARCHIVED: 'system_channel_restored',
    DISPLAYNAME_CHANGE: 'system_displayname_change',
    CONVERT_CHANNEL: 'system_convert_channel',
    EPHEMERAL: 'system_ephemeral',
    EPHEMERAL_ADD_TO_CHANNEL: 'system_ephemeral_add_to_channel',
    HEADER_CHANGE: 'system_header_change',
    PURPOSE_CHANGE: 'system_purpose_change',
    JOIN_LEAVE: 'system_join_leave',
    JOIN_CHANNEL: 'system_join_channel',
    GUEST_JOIN_CHANNEL: 'system_guest_join_channel',
    LEAVE_CHANNEL: 'system_leave_channel',
    ADD_REMOVE: 'system_add_remove',
    ADD_TO_CHANNEL: 'system_add_to_channel',
    ADD_GUEST_TO_CHANNEL: 'system_add_guest_to_chan',
    REMOVE_FROM_CHANNEL: 'system_remove_from_channel',
    JOIN_TEAM: 'system_join_team',
    LEAVE_TEAM: 'system_leave_team',
    ADD_TO_TEAM: 'system_add_to_team',
    REMOVE_FROM_TEAM: 'system_remove_from_team',
    COMBINED_USER_ACTIVITY: 'system_combined_user_activity',
    ME: 'me',
    ADD_BOT_TEAMS_CHANNELS: 'add_bot_teams_channels',
} as const;

export const Posts = {
    /** The number of posts that are loaded around a post. */
    POST_CHUNK_SIZE: 60,
    /** The `state` of deleted posts. */
    POST_DELETED: 'DELETED',
    SYSTEM_MESSAGE_PREFIX: 'system_',
    SYSTEM_AUTO_RESPONDER: 'system_auto_responder',
    /** The longest time between two posts of an author that are shown under one heading, in milliseconds. */
    POST_COLLAPSE_TIMEOUT: 300000,
    /** The maximum number of sent messages in `MessagesHistory`. */
    MAX_PREV_MSGS: 100,
    POST_TYPES,
    MESSAGE_TYPES: {POST: 'post', COMMENT: 'comment'},
    /** New posts of these types don't change what is unread. */
    IGNORE_POST_TYPES: [
        POST_TYPES.ADD_REMOVE,
        POST_TYPES.ADD_TO_CHANNEL,
        POST_TYPES.CHANNEL_DELETED,
        POST_TYPES.CHANNEL_UNARCHIVED,
        POST_TYPES.JOIN_LEAVE,
        POST_TYPES.JOIN_CHANNEL,
        POST_TYPES.LEAVE_CHANNEL,
        POST_TYPES.REMOVE_FROM_CHANNEL,
        POST_TYPES.JOIN_TEAM,
        POST_TYPES.LEAVE_TEAM,
        POST_TYPES.ADD_TO_TEAM,
        POST_TYPES.REMOVE_FROM_TEAM,
    ] as readonly string[],
    /** The post list combines consecutive posts of these types into one item. */
    USER_ACTIVITY_POST_TYPES: [
        POST_TYPES.ADD_TO_CHANNEL,
        POST_TYPES.JOIN_CHANNEL,
        POST_TYPES.LEAVE_CHANNEL,
        POST_TYPES.REMOVE_FROM_CHANNEL,
        POST_TYPES.ADD_TO_TEAM,
        POST_TYPES.JOIN_TEAM,
        POST_TYPES.LEAVE_TEAM,
        POST_TYPES.REMOVE_FROM_TEAM,
    ] as readonly string[],
} as const;

/** Where a list of posts is shown: the id of the screen, if there is one. */
export const PostListLocations = {
    CHANNEL: 'Channel',
    THREAD: 'Thread',
    SEARCH: 'Search',
    PERMALINK: 'Permalink',
    GLOBAL_THREADS: 'GlobalThreads',
} as const;

export type PostListLocation = (typeof PostListLocations)[keyof typeof PostListLocations];
