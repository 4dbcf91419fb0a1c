/** The places where apps can add to the client. */
export const AppBindingLocations = {
    POST_MENU_ITEM: '/post_menu',
    CHANNEL_HEADER_ICON: '/channel_header',
    COMMAND: '/command',
    IN_POST: '/in_post',
} as const;

export type AppBindingLocation = (typeof AppBindingLocations)[keyof typeof AppBindingLocations];

/** The kinds of responses to an app call. */
export const AppCallResponseTypes = {
    OK: 'ok',
    ERROR: 'error',
    FORM: 'form',
    CALL: 'call',
    NAVIGATE: 'navigate',
} as const;

/** The purposes of an app call: submit a form, look up the options of a menu, load a form or cancel it. */
export const AppCallTypes = {
    SUBMIT: 'submit',
    LOOKUP: 'lookup',
    FORM: 'form',
    CANCEL: 'cancel',
} as const;

export type AppCallType = (typeof AppCallTypes)[keyof typeof AppCallTypes];

/** How much of a post, channel or user the server adds to an app call. */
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

/** The kinds of command suggestions. An error is also marked by its kind in place of an icon. */
export const COMMAND_SUGGESTION_ERROR = 'error';
export const COMMAND_SUGGESTION_CHANNEL = 'channel';
export const COMMAND_SUGGESTION_USER = 'user';
