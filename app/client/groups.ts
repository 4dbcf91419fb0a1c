import type {GroupRecord} from '@/model/groups';
import * as a from './answers';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';

interface GroupList {
    groups: GroupRecord[];
    total_group_count?: number;
}

interface GroupsByChannel {
    groups: Record<string, GroupRecord[]>;
}

const groupList = a.record<GroupList>({groups: a.list(a.group)});
const groupsByChannel = a.record<GroupsByChannel>({groups: a.table(a.list(a.group))});

export const groups = (api: ClientCore) => ({
    getGroups: (filter_allow_reference = false, page = 0, per_page = PER_PAGE_DEFAULT, since = 0) =>
        api.get(a.list(a.group), path`/groups`, {filter_allow_reference, page, per_page, since}),
    getGroupsByUserId: (userId: string) => api.get(a.list(a.group), path`/users/${userId}/groups`),
    getAllGroupsAssociatedToTeam: (teamId: string, filter_allow_reference = false) =>
        api.get(groupList, path`/teams/${teamId}/groups`, {paginate: false, filter_allow_reference}),
    getAllGroupsAssociatedToChannelsInTeam: (teamId: string, filter_allow_reference = false) =>
        api.get(groupsByChannel, path`/teams/${teamId}/groups_by_channels`, {paginate: false, filter_allow_reference}),
    getAllGroupsAssociatedToChannel: (channelId: string, filter_allow_reference = false) =>
        api.get(groupList, path`/channels/${channelId}/groups`, {paginate: false, filter_allow_reference}),
});
