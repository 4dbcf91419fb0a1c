/** Places where an app adds something to the client. */
export const AppBindingLocations = {
    POST_MENU_ITEM: '/post_menu',
    CHANNEL_HEADER_ICON: '/channel_header',
    COMMAND: '/command',
    IN_POST: '/in_post',
} as const;

export type AppBindingLocation = (typeof AppBindingLocations)[keyof typeof AppBindingLocations];

/** What an app can answer to a call. */
export const AppCallResponseTypes = {
    OK: 'ok',
    ERROR: 'error',
    FORM: 'form',
    CALL: 'call',
    NAVIGATE: 'navigate',
} as const;

/** What a call is for. */
export const AppCallTypes = {
    SUBMIT: 'submit',
    LOOKUP: 'lookup',
    FORM: 'form',
    CANCEL: 'cancel',
} as const;

export type AppCallType = (typeof AppCallTypes)[keyof typeof AppCallTypes];

/** How much the server tells an app of the post, channel or user that a call concerns. */
export const AppExpandLevels = {
    EXPAND_DEFAULT: '',
    EXPAND_NONE: 'none',
    EXPAND_ALL: 'all',
    EXPAND_SUMMARY: 'summary',
} as const;

export const AppFieldTypes = {
    TEXT: 'text',
    STATIC_SELECT: 'static_select',
    DYNAMIC_SELECT: 'dynamic_select',
    BOOL: 'bool',
    USER: 'user',
    CHANNEL: 'channel',
    MARKDOWN: 'markdown',
} as const;
