import type {GroupChannelLink, GroupMembersEntry, GroupRecord, GroupSyncables, GroupTeamLink} from '@/model/groups';
import type {GroupsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {byId, put, putAll} from '@/utils/records';
import {combine, slice} from '../slice';

type Groups = ById<GroupRecord>;
type Links = ById<GroupSyncables>;

const addGroups = (groups: Groups, {data}: {data: {groups: GroupRecord[]}}) => putAll(groups, data.groups, byId);

const setLinks = (links: Links, groupId: string, change: GroupSyncables) =>
    put(links, groupId, {...links[groupId], ...change});

/** Puts a link in the place of the one to the same team or channel, or at the end. */
function withLink<T extends GroupTeamLink>(list: T[] = [], link: T, target: keyof T): T[] {
    const place = list.findIndex(stored => stored[target] === link[target]);
    return place < 0 ? [...list, link] : list.with(place, link);
}

const linkTeam = (links: Links, {data}: {data: GroupTeamLink}) =>
    setLinks(links, data.group_id, {teams: withLink(links[data.group_id]?.teams, data, 'team_id')});

const linkChannel = (links: Links, {data}: {data: GroupChannelLink}) =>
    setLinks(links, data.group_id, {channels: withLink(links[data.group_id]?.channels, data, 'channel_id')});

export const groups = combine<GroupsState>({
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
            UNLINKED_GROUP_TEAM: (links, {data: {group_id, syncable_id}}) => {
                const teams = links[group_id]?.teams?.filter(link => link.team_id !== syncable_id);
                return teams ? setLinks(links, group_id, {teams}) : links;
            },
            UNLINKED_GROUP_CHANNEL: (links, {data: {group_id, syncable_id}}) => {
                const channels = links[group_id]?.channels?.filter(link => link.channel_id !== syncable_id);
                return channels ? setLinks(links, group_id, {channels}) : links;
            },
        },
    ),
    members: slice<ById<GroupMembersEntry>>(
        {},
        {
            RECEIVED_GROUP_MEMBERS: (members, {group_id, data}) =>
                put(members, group_id, {members: data.members, totalMemberCount: data.total_member_count}),
        },
    ),
    groups: slice<Groups>(
        {},
        {
            RECEIVED_GROUP: (groups, {data}) => put(groups, data.id, data),
            RECEIVED_GROUPS: (groups, {data}) => putAll(groups, data, byId),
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
