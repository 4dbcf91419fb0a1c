/* The server's own words for things that the app passes on and seldom reads. */

export const Emoji = {SORT_BY_NAME: 'name'} as const;

export const Teams = {TEAM_TYPE_OPEN: 'O', TEAM_TYPE_INVITE: 'I'} as const;

export const Groups = {SYNCABLE_TYPE_TEAM: 'team', SYNCABLE_TYPE_CHANNEL: 'channel'} as const;

export const Roles = {MEMBERS: 'members', GUESTS: 'guests', ADMINS: 'admins'} as const;

export const Plugins = {
    PLUGIN_STATE_NOT_RUNNING: 0,
    PLUGIN_STATE_STARTING: 1,
    PLUGIN_STATE_RUNNING: 2,
    PLUGIN_STATE_FAILED_TO_START: 3,
    PLUGIN_STATE_FAILED_TO_STAY_RUNNING: 4,
    PLUGIN_STATE_STOPPING: 5,
} as const;
