import type {GroupRecord} from '@/model/groups';
import type {GroupsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {byId, put, putAll} from '@/utils/records';
import {combine, slice} from '../slice';

type TeamGroups = {data: {teamID: string; groups: GroupRecord[]; totalGroupCount?: number}};

type ChannelGroups = {data: {channelID: string; groups: GroupRecord[]; totalGroupCount?: number}};

export interface GroupActions {
    RECEIVED_MY_GROUPS: {data: GroupRecord[]};
    RECEIVED_ALL_GROUPS_ASSOCIATED_TO_CHANNELS_IN_TEAM: {
        data: {groupsByChannelId: Record<string, GroupRecord[] | null | undefined>};
    };
    RECEIVED_GROUP: {data: GroupRecord};
    RECEIVED_GROUPS: {data: GroupRecord[]};
    RECEIVED_GROUPS_ASSOCIATED_TO_CHANNEL: ChannelGroups;
    RECEIVED_ALL_GROUPS_ASSOCIATED_TO_TEAM: TeamGroups;
    RECEIVED_ALL_GROUPS_ASSOCIATED_TO_CHANNEL: ChannelGroups;
    RECEIVED_GROUPS_NOT_ASSOCIATED_TO_CHANNEL: ChannelGroups;
}

type Groups = ById<GroupRecord>;

const addGroups = (groups: Groups, {data}: {data: {groups: GroupRecord[]}}) => putAll(groups, data.groups, byId);

export const groups = combine<GroupsState>({
    myGroups: slice<Groups>({}, {RECEIVED_MY_GROUPS: (groups, {data}) => putAll(groups, data, byId)}),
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
            RECEIVED_ALL_GROUPS_ASSOCIATED_TO_TEAM: addGroups,
            RECEIVED_GROUPS_ASSOCIATED_TO_CHANNEL: addGroups,
            RECEIVED_ALL_GROUPS_ASSOCIATED_TO_CHANNEL: addGroups,
        },
    ),
});
