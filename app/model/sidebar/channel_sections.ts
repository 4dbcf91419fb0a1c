/*
 * Builds the channel lists of a sidebar that shows unread channels apart. The user's channels are
 * joined by placeholders for opened direct channels, completed with display names and stripped of
 * archived ones. Each remaining channel then gets exactly one section, and the sections are sorted
 * and arranged into lists. Closed conversations are dropped last and only from the direct section,
 * which is why unread and favorite ones stay visible.
 */
import {completeDirectChannelInfo, type KnownUsers} from '@/model/channels/channel_names';
import {sortChannelsByDisplayName, sortChannelsByTypeAndDisplayName} from '@/model/channels/channel_order';
import {getDirectChannelName, isArchivedChannel, isFavoriteChannel} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord, ChannelType, ChannelView} from '@/model/channels/types';
import {getUnread} from '@/model/channels/unread_counts';
import {General} from '@/model/general';
import type {PostRecord} from '@/model/posts/types';
import type {ClientConfig} from '@/model/server';
import {getPreferencesByCategory, type PreferenceRecord, Preferences} from '@/model/settings/preferences';
import {type ById, groupBy} from '@/utils/records';
import {isGroupOrDirectChannelVisible} from './conversations';

export type ChannelLists = Record<
    'unreadChannels' | 'favoriteChannels' | 'publicChannels' | 'privateChannels' | 'directAndGroupChannels',
    ChannelView[]
>;

/**
 * Group channels share the section of direct channels, so both end up in one list.
 */
const SECTIONS = {O: 'public', P: 'private', D: 'direct', G: 'direct'} as const;
/**
 * The last three depend on the user's state and take precedence over those derived from the
 * channel's type.
 */
type Section = (typeof SECTIONS)[ChannelType] | 'mentioned' | 'unread' | 'favorite';

/**
 * Template for placeholders, which are copies with their own name. They all share the empty id, so
 * only the name tells them apart.
 */
const NO_CHANNEL: ChannelRecord = {
    id: '',
    team_id: '',
    type: General.DM_CHANNEL,
    name: '',
    display_name: '',
    header: '',
    purpose: '',
    creator_id: '',
    scheme_id: '',
    create_at: 0,
    update_at: 0,
    delete_at: 0,
    extra_update_at: 0,
    last_post_at: 0,
    total_msg_count: 0,
    total_msg_count_root: 0,
    group_constrained: false,
    fake: true,
};

/** Placeholders for the direct channels that the user has opened and that the store doesn't hold. */
function getMissingDirectChannels(
    channels: ChannelRecord[],
    currentUserId: string,
    preferences: ById<PreferenceRecord>,
): ChannelRecord[] {
    // Compared by name, because a preference gives only the teammate's id. The channel's name can
    // be derived from that and the current user's id, but its own id can't.
    const known = new Set(channels.map(({name}) => name));
    return [...getPreferencesByCategory(preferences, Preferences.CATEGORY_DIRECT_CHANNEL_SHOW)]
        .filter(([, {value}]) => value === 'true')
        .map(([teammateId]) => getDirectChannelName(currentUserId, teammateId))
        .filter(name => !known.has(name))
        .map(name => ({...NO_CHANNEL, name}));
}

/**
 * The state that the lists depend on. `memberships` and `lastPosts` are keyed records, while
 * `users` also carries the current user's id.
 */
interface ListContext {
    users: KnownUsers;
    memberships: ById<ChannelMemberRecord>;
    config: ClientConfig;
    preferences: ById<PreferenceRecord>;
    teammateNameDisplay: string;
    lastPosts: ById<PostRecord>;
    collapsedThreads: boolean;
}

/**
 * Sorts the user's channels into lists: a channel with unread posts is only in `unreadChannels`, any other favorite
 * only in `favoriteChannels`. Leaves out archived channels, and closed conversations that are neither unread nor a
 * favorite. Adds placeholders for direct channels that the user has opened and the store lacks.
 */
export function buildDisplayableChannelListWithUnreadSection(
    myChannels: ChannelRecord[],
    {users, memberships, config, preferences, teammateNameDisplay, lastPosts, collapsedThreads}: ListContext,
): ChannelLists {
    const {currentUserId, profiles} = users;
    // The names are sorted by the rules of the user's own language, or of the default one while
    // the profile isn't loaded.
    const locale = profiles.get(currentUserId)?.locale ?? General.DEFAULT_LOCALE;

    // The order of the checks decides: a favorite with a mention and unread messages is
    // 'mentioned', and leaves the favorites until it is read.
    const sectionOf = (channel: ChannelView): Section => {
        const member = memberships[channel.id];
        // Without a membership, as for a placeholder, nothing counts as unread.
        const unread = member && getUnread(channel, member, collapsedThreads);
        if (unread?.mentions) {
            return 'mentioned';
        }
        if (unread?.messages) {
            return 'unread';
        }
        return isFavoriteChannel(preferences, channel.id) ? 'favorite' : SECTIONS[channel.type];
    };
    // Channels are completed before they are grouped, since the sorting below needs their display
    // names.
    const sections = groupBy(
        [...myChannels, ...getMissingDirectChannels(myChannels, currentUserId, preferences)]
            .map(channel => completeDirectChannelInfo(users, teammateNameDisplay, channel))
            .filter(channel => !isArchivedChannel(channel)),
        sectionOf,
    );
    // Sorts the section's array in place, which is fine as each section is requested once. A
    // section without channels gives an empty list.
    const byName = (section: Section) =>
        (sections.get(section) ?? []).sort((a, b) => sortChannelsByDisplayName(locale, a, b));
    const byTypeAndName = (section: Section) =>
        (sections.get(section) ?? []).sort((a, b) => sortChannelsByTypeAndDisplayName(locale, a, b));

    // The two unread sections are sorted separately, so a mentioned "Zoo" comes before a merely
    // unread "Art".
    return {
        unreadChannels: [...byName('mentioned'), ...byName('unread')],
        favoriteChannels: byName('favorite'),
        publicChannels: byTypeAndName('public'),
        privateChannels: byTypeAndName('private'),
        directAndGroupChannels: byTypeAndName('direct').filter(channel =>
            isGroupOrDirectChannelVisible(
                channel,
                {memberships, currentUserId, profiles, lastPosts, collapsedThreads},
                {config, preferences},
            ),
        ),
    };
}
