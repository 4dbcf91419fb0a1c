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
import type {Lookup} from '@/utils/immutable_map';
import type {SetsById} from '@/utils/sets';

/** Something to find: a channel, or a person, who stands for the direct channel with them. */
export interface Finding {
    id: string;
    channel: ListedChannel;
    isUnread?: boolean;
    /** All that a term may be a part of, in small letters, a line each. */
    words: string;
}

/** The sections of what can be found, in the usual order, with their titles. */
export const SEARCH_SECTIONS = {
    unreads: 'mobile.channel_list.unreads',
    dms: 'sidebar.direct',
    channels: 'mobile.channel_list.channels',
    members: 'mobile.channel_list.members',
    nonmembers: 'mobile.channel_list.not_member',
    archived: 'mobile.channel_list.archived',
} as const satisfies Record<string, MessageId>;

export type SearchSectionKey = keyof typeof SEARCH_SECTIONS;

export type Findings = Record<SearchSectionKey, Finding[]>;

interface Known {
    lists: ChannelLists;
    otherChannels: readonly ChannelRecord[];
    archivedChannels: readonly ChannelRecord[];
    profiles: Lookup<UserRecord>;
    /** Who may be written to. */
    people: readonly UserRecord[];
    /** By channel. */
    members: SetsById;
    /** Whose direct channel the user closed. */
    closedIds: readonly string[];
    currentUserId: string;
    nameDisplay: string;
    locale: string;
}

const wordsOf = (...texts: Array<string | undefined>): string => texts.filter(Boolean).join('\n').toLowerCase();

const userWords = ({username, email, first_name, last_name, nickname}: UserRecord) => [
    username,
    email,
    `${first_name} ${last_name}`,
    nickname,
];

const channelFinding = (channel: ChannelRecord, ...words: Array<string | undefined>): Finding => ({
    id: channel.id,
    channel,
    words: wordsOf(channel.display_name, ...words),
});

/** All that a search in the drawer can find, in the order in which it is listed. */
export function collectFindings(known: Known): Findings {
    const {lists, profiles, members, closedIds, currentUserId, nameDisplay, locale} = known;
    const {unreadChannels, favoriteChannels, publicChannels, privateChannels, directAndGroupChannels} = lists;

    const userFinding = (user: UserRecord): Finding => {
        const display_name = displayUsername(user, nameDisplay, false);
        return {
            id: user.id,
            channel: {
                id: user.id,
                type: 'D',
                name: getDirectChannelName(currentUserId, user.id),
                display_name,
                delete_at: user.delete_at,
                fake: true,
            },
            words: wordsOf(display_name, ...userWords(user)),
        };
    };
    const groupFinding = (channel: ChannelRecord): Finding => {
        const others = [...(members[channel.id] ?? [])].flatMap(id =>
            id === currentUserId ? [] : (profiles.get(id) ?? []),
        );
        return channelFinding(channel, ...others.flatMap(userWords));
    };
    const byName = (findings: Finding[]) =>
        findings.sort((a, b) => sortChannelsByDisplayName(locale, a.channel, b.channel));
    const teammateOf = (channel: ChannelRecord) => getUserIdFromChannelName(currentUserId, channel.name);
    const usersOf = (ids: readonly string[]) => ids.flatMap(id => profiles.get(id) ?? []);

    const directTeammates = directAndGroupChannels.filter(isDirectChannel).map(teammateOf);
    const listedElsewhere = new Set([
        currentUserId,
        ...closedIds,
        ...directTeammates,
        ...[...favoriteChannels, ...unreadChannels].filter(isDirectChannel).map(teammateOf),
    ]);
    return {
        unreads: unreadChannels.map(channel => ({...channelFinding(channel), isUnread: true})),
        dms: byName([
            ...favoriteChannels.filter(isConversation).map(channel => channelFinding(channel)),
            ...usersOf([...new Set([...directTeammates, ...closedIds])]).map(userFinding),
            ...directAndGroupChannels.filter(isGroupChannel).map(groupFinding),
        ]),
        channels: byName(
            [
                ...favoriteChannels.filter(channel => !isConversation(channel)),
                ...publicChannels,
                ...privateChannels,
            ].map(channel => channelFinding(channel)),
        ),
        members: byName(known.people.filter(({id}) => !listedElsewhere.has(id)).map(userFinding)),
        nonmembers: known.otherChannels.map(channel => channelFinding({...channel, fake: true})),
        archived: known.archivedChannels.map(channel => channelFinding(channel)),
    };
}

interface SearchSection {
    id: SearchSectionKey;
    data: Finding[];
}

/** What matches the term, in sections that hold something. Without a term, only the archived channel in use is listed. */
export function findInDrawer(
    findings: Findings,
    term: string,
    currentChannelId: string,
    order: readonly string[] = Object.keys(SEARCH_SECTIONS),
): SearchSection[] {
    const wanted = term.toLowerCase().replace(/^@/, '');
    const isListed = (key: string, {id, words}: Finding) =>
        term === '' ? key !== 'archived' || id === currentChannelId : words.includes(wanted);
    return order
        .filter((key): key is SearchSectionKey => key in SEARCH_SECTIONS)
        .map(key => ({id: key, data: findings[key].filter(finding => isListed(key, finding))}))
        .filter(({data}) => data.length > 0);
}
