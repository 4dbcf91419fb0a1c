/**
 * Constants for lists, where an item counts as visible once fully shown.
 */
export const ListTypes = {
    VISIBILITY_CONFIG_DEFAULTS: {itemVisiblePercentThreshold: 100, waitForInteraction: false},
    VISIBILITY_SCROLL_DOWN: 'down',
    VISIBILITY_SCROLL_UP: 'up',
} as const;
