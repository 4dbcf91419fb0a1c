import type {CategoryType, CategorySorting as Sorting} from '@/model/channels/types';

/** The kinds of sidebar categories. A team's channel is first listed in `CHANNELS`, whether it is public or private. */
export const CategoryTypes = {
    FAVORITES: 'favorites',
    PUBLIC: 'public',
    PRIVATE: 'private',
    DIRECT_MESSAGES: 'direct_messages',
    CUSTOM: 'custom',
    CHANNELS: 'channels',
} as const satisfies Record<string, CategoryType>;

/**
 * The sort modes of a sidebar category. `Default` sorts by name like `Alphabetical`, but can turn into `Manual` when
 * the user moves a channel.
 */
export const CategorySorting = {
    Alphabetical: 'alpha',
    Default: '',
    Recency: 'recent',
    Manual: 'manual',
} as const satisfies Record<string, Sorting>;
