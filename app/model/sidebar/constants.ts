import type {CategoryType, CategorySorting as Sorting} from '@/model/channels/types';

/** The kinds of categories in the sidebar. */
export const CategoryTypes = {
    FAVORITES: 'favorites',
    PUBLIC: 'public',
    PRIVATE: 'private',
    DIRECT_MESSAGES: 'direct_messages',
    CUSTOM: 'custom',
    CHANNELS: 'channels',
} as const satisfies Record<string, CategoryType>;

/** How a category's channels are sorted. */
export const CategorySorting = {
    Alphabetical: 'alpha',
    Default: '',
    Recency: 'recent',
    Manual: 'manual',
} as const satisfies Record<string, Sorting>;
