import type {GroupRecord} from '@/model/groups';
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

export const groups = (api: ClientCore) => ({
    getGroups: (filter_allow_reference = false, page = 0, per_page = PER_PAGE_DEFAULT, since = 0) =>
        api.get<GroupRecord[]>(path`/groups`, {filter_allow_reference, page, per_page, since}),
    getGroupsByUserId: (userId: string) => api.get<GroupRecord[]>(path`/users/${userId}/groups`),
    getAllGroupsAssociatedToTeam: (teamId: string, filter_allow_reference = false) =>
        api.get<GroupList>(path`/teams/${teamId}/groups`, {paginate: false, filter_allow_reference}),
    getAllGroupsAssociatedToChannelsInTeam: (teamId: string, filter_allow_reference = false) =>
        api.get<GroupsByChannel>(path`/teams/${teamId}/groups_by_channels`, {paginate: false, filter_allow_reference}),
    getAllGroupsAssociatedToChannel: (channelId: string, filter_allow_reference = false) =>
        api.get<GroupList>(path`/channels/${channelId}/groups`, {paginate: false, filter_allow_reference}),
});
