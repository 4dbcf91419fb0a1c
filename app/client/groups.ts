/*
 * Loads groups of users by page, by user, or by the team or channel they are linked to. Each
 * operation sends one GET request through the shared `api` and passes along the shape that checks
 * the response.
 */
import type {GroupRecord} from '@/model/groups';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';
import {groupShape} from './response_shapes';
import {list, record, table} from './shape';

interface GroupList {
    groups: GroupRecord[];
    total_group_count?: number;
}

interface GroupsByChannel {
    groups: Record<string, GroupRecord[]>;
}

const groupList = record<GroupList>({groups: list(groupShape)});
/**
 * The keys are channel ids, and each channel has its own list of groups.
 */
const groupsByChannel = record<GroupsByChannel>({groups: table(list(groupShape))});

/** Operations that load groups of users. With `filter_allow_reference`, only those that can be mentioned. */
export const GroupsMixin = (api: ClientCore) => ({
    // The defaults are sent too, as `filter_allow_reference=false&page=0&per_page=60&since=0`,
    // because a query leaves out only undefined values.
    getGroups: (filter_allow_reference = false, page = 0, per_page = PER_PAGE_DEFAULT, since = 0) =>
        api.get(list(groupShape), path`/groups`, {filter_allow_reference, page, per_page, since}),
    getGroupsByUserId: (userId: string) => api.get(list(groupShape), path`/users/${userId}/groups`),
    // `paginate: false` asks for the groups in a single response, so this operation and the two
    // below take no page.
    getAllGroupsAssociatedToTeam: (teamId: string, filter_allow_reference = false) =>
        api.get(groupList, path`/teams/${teamId}/groups`, {paginate: false, filter_allow_reference}),
    getAllGroupsAssociatedToChannelsInTeam: (teamId: string, filter_allow_reference = false) =>
        api.get(groupsByChannel, path`/teams/${teamId}/groups_by_channels`, {paginate: false, filter_allow_reference}),
    getAllGroupsAssociatedToChannel: (channelId: string, filter_allow_reference = false) =>
        api.get(groupList, path`/channels/${channelId}/groups`, {paginate: false, filter_allow_reference}),
});
