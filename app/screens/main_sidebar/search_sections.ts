import {weakMapMemoize} from 'reselect';
import {keepPlaces} from '@/components/list/steady_rows/keep_places';
import type {MessageId} from '@/i18n/messages';
import {sortChannelsByDisplayName} from '@/model/channels/channel_order';
import {
    getDirectChannelName,
    getUserIdFromChannelName,
    isConversation,
    isDirectChannel,
    isGroupChannel,
} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import type {ChannelLists} from '@/model/sidebar/channel_sections';
import type {UserRecord} from '@/model/users/types';
import {displayUsername} from '@/model/users/users';
import type {ListedChannel} from '@/store/selectors/sidebar/channel_row';
import {foldName} from '@/utils/fold_case';
import type {Lookup} from '@/utils/immutable_map';
import {byId} from '@/utils/records';
import type {SetsById} from '@/utils/sets';

/** A channel, or a person in the form of their direct channel. */
export interface SearchItem {
    /** The id of the channel, or of the person. */
    id: string;
    channel: ListedChannel;
    isUnread?: boolean;
    /** The texts that a term can match, folded by `foldName`, one per line. */
    searchText: string;
    /** Only a term with an "@" can match these, because many users share the domain. */
    emails: string;
}

/** The sections of the search results in their default order, with their titles. */
export const SEARCH_SECTIONS = {
    unreads: 'mobile.channel_list.unreads',
    dms: 'sidebar.direct',
    channels: 'mobile.channel_list.channels',
    members: 'mobile.channel_list.members',
    nonmembers: 'mobile.channel_list.not_member',
    archived: 'mobile.channel_list.archived',
} as const satisfies Record<string, MessageId>;

export type SearchSectionKey = keyof typeof SEARCH_SECTIONS;

export type SearchItems = Record<SearchSectionKey, SearchItem[]>;

interface SearchSources {
    lists: ChannelLists;
    /** Also has the group channels that `lists` leaves out because the sidebar hides them. */
    myChannels: readonly ChannelRecord[];
    otherChannels: readonly ChannelRecord[];
    archivedChannels: readonly ChannelRecord[];
    profiles: Lookup<UserRecord>;
    /** The users whom the current user can message. */
    people: readonly UserRecord[];
    /** The ids of the members, by channel id. */
    members: SetsById;
    /** The ids of the users whose direct channel was closed. */
    closedIds: readonly string[];
    currentUserId: string;
    nameDisplay: string;
    locale: string;
}

const joinSearchText = (texts: Array<string | undefined>): string => foldName(texts.filter(Boolean).join('\n'));

const getUserTexts = ({username, email, first_name, last_name, nickname}: UserRecord) => [
    username,
    email?.replace(/@.*/, ''),
    `${first_name} ${last_name}`,
    nickname,
];

/** `users` are the people in a conversation, who are found by all their names. */
const toItem = (channel: ListedChannel, users: UserRecord[] = []): SearchItem => ({
    id: channel.id,
    channel,
    searchText: joinSearchText([channel.display_name, ...users.flatMap(getUserTexts)]),
    emails: joinSearchText(users.map(({email}) => email)),
});

const toUserItem = (user: UserRecord, currentUserId: string, nameDisplay: string): SearchItem =>
    toItem(
        {
            id: user.id,
            type: 'D',
            name: getDirectChannelName(currentUserId, user.id),
            display_name: displayUsername(user, nameDisplay, false),
            delete_at: user.delete_at,
            fake: true,
        },
        [user],
    );

const sortByName = (items: SearchItem[], locale: string): SearchItem[] =>
    items.sort((a, b) => sortChannelsByDisplayName(locale, a.channel, b.channel));

/** Memoized, as sorting thousands of people takes long, and each new message changes the other sources. */
const getPeopleItems = weakMapMemoize(
    (people: readonly UserRecord[], currentUserId: string, nameDisplay: string, locale: string): SearchItem[] =>
        sortByName(
            people.map(user => toUserItem(user, currentUserId, nameDisplay)),
            locale,
        ),
);

/** Collects everything that a search in the sidebar can find, in the order of the results. */
export function collectSearchItems(sources: SearchSources): SearchItems {
    const {lists, myChannels, people, profiles, members, closedIds, currentUserId, nameDisplay, locale} = sources;
    const {unreadChannels, favoriteChannels, publicChannels, privateChannels, directAndGroupChannels} = lists;

    const getTeammateId = (channel: ChannelRecord) => getUserIdFromChannelName(currentUserId, channel.name);
    const getUsers = (ids: readonly string[]) => ids.flatMap(id => profiles.get(id) ?? []);
    const getTeammateIds = (channel: ChannelRecord): string[] => {
        if (isDirectChannel(channel)) {
            return [getTeammateId(channel)];
        }
        return isGroupChannel(channel) ? [...(members[channel.id] ?? [])].filter(id => id !== currentUserId) : [];
    };
    const toConversationItem = (channel: ChannelRecord) => toItem(channel, getUsers(getTeammateIds(channel)));

    const directTeammates = directAndGroupChannels.filter(isDirectChannel).map(getTeammateId);
    const unreadsAndFavorites = [...unreadChannels, ...favoriteChannels];
    const unreadAndFavoriteIds = new Set(unreadsAndFavorites.map(byId));
    const listedElsewhere = new Set([
        currentUserId,
        ...closedIds,
        ...directTeammates,
        ...unreadsAndFavorites.filter(isDirectChannel).map(getTeammateId),
    ]);
    const directItems = getUsers([...new Set([...directTeammates, ...closedIds])]).map(user =>
        toUserItem(user, currentUserId, nameDisplay),
    );
    // A favorite can be closed, too.
    const directNames = new Set(directItems.map(({channel}) => channel.name));
    return {
        unreads: unreadChannels.map(channel => ({...toConversationItem(channel), isUnread: true})),
        dms: sortByName(
            [
                ...directItems,
                ...favoriteChannels
                    .filter(channel => isConversation(channel) && !directNames.has(channel.name))
                    .map(toConversationItem),
                ...myChannels
                    .filter(channel => isGroupChannel(channel) && !unreadAndFavoriteIds.has(channel.id))
                    .map(toConversationItem),
            ],
            locale,
        ),
        channels: sortByName(
            [
                ...favoriteChannels.filter(channel => !isConversation(channel)),
                ...publicChannels,
                ...privateChannels,
            ].map(channel => toItem(channel)),
            locale,
        ),
        members: getPeopleItems(people, currentUserId, nameDisplay, locale).filter(({id}) => !listedElsewhere.has(id)),
        nonmembers: sources.otherChannels.map(channel => toItem({...channel, fake: true})),
        archived: sources.archivedChannels.map(channel => toItem(channel)),
    };
}

export interface SearchSection {
    id: SearchSectionKey;
    data: SearchItem[];
}

interface SearchOptions {
    order?: readonly string[];
    /** The results that are shown for the same term. They keep their places, and new ones follow them. */
    shown?: readonly SearchSection[];
}

/**
 * Returns the sections that have matches, in the given order. An empty term matches everything except archived channels
 * other than the current one.
 */
export function searchSidebar(
    items: SearchItems,
    typed: string,
    currentChannelId: string,
    {order = Object.keys(SEARCH_SECTIONS), shown = []}: SearchOptions = {},
): SearchSection[] {
    const term = typed.trim();
    const searchedText = foldName(term).replace(/^@/, '');
    const isMatch = (key: string, {id, searchText, emails}: SearchItem) =>
        term === ''
            ? key !== 'archived' || id === currentChannelId
            : searchText.includes(searchedText) || (searchedText.includes('@') && emails.includes(searchedText));
    const sections = order
        .filter((key): key is SearchSectionKey => key in SEARCH_SECTIONS)
        .map(key => ({id: key, data: items[key].filter(item => isMatch(key, item)), isOptional: true}));
    // The id of a direct channel differs from that of the person who stood for it. Their names are the same.
    return keepPlaces(shown, sections, ({channel}) => channel.name);
}
