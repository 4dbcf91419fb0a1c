/*
 * Reduces group actions into four separate tables: the user's own groups, the links of each group
 * to teams and channels, the members, and the known group records. Changes of links go through
 * `setLinks`, which replaces one of a group's two lists and keeps the other. Loads of associated
 * groups only add their records here, without noting to which team or channel they belong.
 */
import type {GroupChannelLink, GroupMembersEntry, GroupRecord, GroupSyncables, GroupTeamLink} from '@/model/groups';
import type {UserRecord} from '@/model/users/types';
import type {GroupsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {byId, put, putAll} from '@/utils/records';
import {combineReducers, slice} from '../slice';

type TeamGroups = {data: {teamID: string; groups: GroupRecord[]; totalGroupCount?: number}};

type ChannelGroups = {data: {channelID: string; groups: GroupRecord[]; totalGroupCount?: number}};

/**
 * The payload of each action, by its type. Loads of links carry `group_id` beside `data`, while
 * changes of a single link carry it inside `data`.
 */
export interface GroupTypes {
    /** Adds to the user's groups. Those that the user has left stay. */
    RECEIVED_MY_GROUPS: {data: GroupRecord[]};
    /**
     * Keyed by channel id. A channel's list can be null or undefined, which counts as empty.
     */
    RECEIVED_ALL_GROUPS_ASSOCIATED_TO_CHANNELS_IN_TEAM: {
        data: {groupsByChannelId: Record<string, GroupRecord[] | null | undefined>};
    };
    RECEIVED_GROUP: {data: GroupRecord};
    RECEIVED_GROUPS: {data: GroupRecord[]};
    RECEIVED_ALL_GROUPS_ASSOCIATED_TO_TEAM: TeamGroups;

    /* Unused: only app/unused dispatches these, if anything. */
    RECEIVED_GROUPS_ASSOCIATED_TO_TEAM: TeamGroups;
    RECEIVED_GROUPS_ASSOCIATED_TO_CHANNEL: ChannelGroups;
    RECEIVED_ALL_GROUPS_ASSOCIATED_TO_CHANNEL: ChannelGroups;
    /**
     * None of the slices below reacts to this. The reducer of the teams takes these groups off the
     * team's list.
     */
    RECEIVED_GROUPS_NOT_ASSOCIATED_TO_TEAM: TeamGroups;
    RECEIVED_GROUPS_NOT_ASSOCIATED_TO_CHANNEL: ChannelGroups;
    RECEIVED_GROUP_MEMBERS: {group_id: string; data: {members: UserRecord[]; total_member_count: number}};
    RECEIVED_GROUP_TEAMS: {group_id: string; data: GroupTeamLink[]};
    RECEIVED_GROUP_CHANNELS: {group_id: string; data: GroupChannelLink[]};
    LINKED_GROUP_TEAM: {data: GroupTeamLink};
    LINKED_GROUP_CHANNEL: {data: GroupChannelLink};
    PATCHED_GROUP_TEAM: {data: GroupTeamLink};
    PATCHED_GROUP_CHANNEL: {data: GroupChannelLink};
    /** `syncable_id` is the id of the team or channel. */
    UNLINKED_GROUP_TEAM: {data: {group_id: string; syncable_id: string}};
    UNLINKED_GROUP_CHANNEL: {data: {group_id: string; syncable_id: string}};
}

type Groups = ById<GroupRecord>;
type Links = ById<GroupSyncables>;

/**
 * Needs only `groups` from the payload, so it serves the actions for teams and for channels alike.
 */
const addGroups = (groups: Groups, {data}: {data: {groups: GroupRecord[]}}) => putAll(groups, data.groups, byId);

/**
 * Overwrites only the list named in `change`: `{teams: [t]}` changed by `{channels: [c]}` holds
 * both. For a group without an entry the spread adds nothing, so its first link creates one.
 */
const setLinks = (links: Links, groupId: string, change: GroupSyncables) =>
    put(links, groupId, {...links[groupId], ...change});

/** Replaces the link to the same team or channel, or appends a new one. */
function withLink<T extends GroupTeamLink>(list: T[] = [], link: T, target: keyof T): T[] {
    // `target` must identify the linked object itself. Two channels of one team share their
    // `team_id`, so comparing that for channels would replace one with the other.
    const index = list.findIndex(stored => stored[target] === link[target]);
    // `with` copies the list, so the stored array is not mutated. An index of -1 has to be handled
    // first, because `with` counts negative indexes from the end and would overwrite the last
    // link.
    return index < 0 ? [...list, link] : list.with(index, link);
}

/**
 * Serves both linking and patching. The new link replaces the stored one as a whole, so a patch
 * has to carry all fields that should remain.
 */
const linkTeam = (links: Links, {data}: {data: GroupTeamLink}) =>
    setLinks(links, data.group_id, {teams: withLink(links[data.group_id]?.teams, data, 'team_id')});

const linkChannel = (links: Links, {data}: {data: GroupChannelLink}) =>
    setLinks(links, data.group_id, {channels: withLink(links[data.group_id]?.channels, data, 'channel_id')});

/** Groups of users, with their members and the teams and channels to which they are linked (`syncables`). */
export const groups = combineReducers<GroupsState>({
    myGroups: slice<Groups>({}, {RECEIVED_MY_GROUPS: (groups, {data}) => putAll(groups, data, byId)}),
    syncables: slice<Links>(
        {},
        {
            RECEIVED_GROUP_TEAMS: (links, {group_id, data}) => setLinks(links, group_id, {teams: data}),
            RECEIVED_GROUP_CHANNELS: (links, {group_id, data}) => setLinks(links, group_id, {channels: data}),
            LINKED_GROUP_TEAM: linkTeam,
            PATCHED_GROUP_TEAM: linkTeam,
            LINKED_GROUP_CHANNEL: linkChannel,
            PATCHED_GROUP_CHANNEL: linkChannel,
            // A group without a list of teams gives `undefined`, and the same `links` object is
            // returned, so no empty entry is created.
            UNLINKED_GROUP_TEAM: (links, {data: {group_id, syncable_id}}) => {
                const teams = links[group_id]?.teams?.filter(link => link.team_id !== syncable_id);
                return teams ? setLinks(links, group_id, {teams}) : links;
            },
            // Removing the last channel leaves an empty list, which is still truthy and therefore
            // stored.
            UNLINKED_GROUP_CHANNEL: (links, {data: {group_id, syncable_id}}) => {
                const channels = links[group_id]?.channels?.filter(link => link.channel_id !== syncable_id);
                return channels ? setLinks(links, group_id, {channels}) : links;
            },
        },
    ),
    members: slice<ById<GroupMembersEntry>>(
        {},
        {
            // A later load replaces the members of the group instead of adding to them. The total
            // comes from the action and is not counted from `members`.
            RECEIVED_GROUP_MEMBERS: (members, {group_id, data}) =>
                put(members, group_id, {members: data.members, totalMemberCount: data.total_member_count}),
        },
    ),
    groups: slice<Groups>(
        {},
        {
            RECEIVED_GROUP: (groups, {data}) => put(groups, data.id, data),
            RECEIVED_GROUPS: (groups, {data}) => putAll(groups, data, byId),
            // A group that belongs to several channels occurs several times in the flattened list,
            // but is stored once under its id.
            RECEIVED_ALL_GROUPS_ASSOCIATED_TO_CHANNELS_IN_TEAM: (groups, {data}) =>
                putAll(
                    groups,
                    Object.values(data.groupsByChannelId).flatMap(list => list ?? []),
                    byId,
                ),
            RECEIVED_GROUPS_ASSOCIATED_TO_TEAM: addGroups,
            RECEIVED_ALL_GROUPS_ASSOCIATED_TO_TEAM: addGroups,
            RECEIVED_GROUPS_ASSOCIATED_TO_CHANNEL: addGroups,
            RECEIVED_ALL_GROUPS_ASSOCIATED_TO_CHANNEL: addGroups,
        },
    ),
});
