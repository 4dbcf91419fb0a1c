/** Kinds of links that open inside the app. */
export const DeepLinkTypes = {
    CHANNEL: 'channel',
    DMCHANNEL: 'dmchannel',
    GROUPCHANNEL: 'groupchannel',
    PERMALINK: 'permalink',
    PLUGIN: 'plugin',
    OTHER: 'other',
} as const;

export const DateTypes = {
    SECONDS: {
        MINUTE: 60,
        HOUR: 3600,
        DAY: 86400,
        DAYS_30: 2592000,
        DAYS_31: 2678400,
        DAYS_365: 31536000,
        DAYS_366: 31622400,
    },
} as const;

export const ListTypes = {
    VISIBILITY_CONFIG_DEFAULTS: {itemVisiblePercentThreshold: 100, waitForInteraction: false},
    VISIBILITY_SCROLL_DOWN: 'down',
    VISIBILITY_SCROLL_UP: 'up',
} as const;

const EMPTY_ARRAY: never[] = [];
const EMTPY_OBJECT: Record<string, never> = {};

/** Readers fall back to one shared empty value, so that what they hand out stays the same object. */
export const Types = {EMPTY_ARRAY, EMTPY_OBJECT} as const;
