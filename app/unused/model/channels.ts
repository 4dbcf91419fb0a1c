import {
    compareSortKeys,
    getNameKeys,
    getSortKeys,
    lastActivity,
    type SortOptions,
    sortByKeys,
    sortChannelsByDisplayName,
} from '@/model/channels/channel_order';
import {isChannelMuted} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import type {PostRecord} from '@/model/posts/types';
import {getPreferenceKey, type PreferenceMap, Preferences} from '@/model/settings/preferences';
import type {UserRecord} from '@/model/users/types';
import type {ById} from '@/utils/records';

/** Compares two channels by display name, with muted ones last. */
export const sortChannelsByDisplayNameAndMuted = (
    locale: string,
    memberships: ById<ChannelMemberRecord>,
    a: ChannelRecord,
    b: ChannelRecord,
): number =>
    Number(isChannelMuted(memberships[a.id])) - Number(isChannelMuted(memberships[b.id])) ||
    sortChannelsByDisplayName(locale, a, b);

/** Compares two channels: the one with the most recent activity comes first. */
export const sortChannelsByRecency = (lastPosts: ById<PostRecord>, a: ChannelRecord, b: ChannelRecord): number =>
    lastActivity(lastPosts, b) - lastActivity(lastPosts, a);

/** Returns a function that compares two channels by name, with muted channels last. */
export function makeCompareChannels(
    getName: (channel: ChannelRecord) => string,
    locale: string,
    memberships: ById<ChannelMemberRecord>,
) {
    const compare = compareSortKeys(locale);
    const toKeys = getNameKeys(memberships, getName);
    return (a: ChannelRecord, b: ChannelRecord): number => compare(toKeys(a), toKeys(b));
}

/** Returns the ids of channels, sorted by the options and in the user's language. */
export const mapAndSortChannelIds = (
    channels: ChannelRecord[],
    currentUser: Pick<UserRecord, 'locale'> | undefined,
    options: SortOptions,
): string[] => sortByKeys(getSortKeys(channels, options), currentUser?.locale ?? General.DEFAULT_LOCALE);

/** Whether the channel has a favorite preference other than "false". `isFavoriteChannel` requires "true". */
export const isChannelFavorite = (preferences: PreferenceMap, channelId: string): boolean => {
    const preference = preferences[getPreferenceKey(Preferences.CATEGORY_FAVORITE_CHANNEL, channelId)];
    return preference !== undefined && preference.value !== 'false';
};
