import type {GroupChannelLink, GroupRecord, GroupTeamLink} from '@/model/groups';
import type {UserRecord} from '@/model/users/types';
import {createSelector} from '@/store/selectors/create_selector';
import {filterGroupsMatchingTerm, getAllGroups, getAssociatedGroupsForReference} from '@/store/selectors/users/groups';
import type {GlobalState} from '@/store/state';
import {Types} from '@/utils/empty_function';

export const getGroup = (state: GlobalState, groupId: string): GroupRecord | undefined => getAllGroups(state)[groupId];

/* Nothing in the app loads the links and members of groups, so the next four selectors find none. */

/** The teams that a group of users is linked to. */
export const getGroupTeams = (state: GlobalState, groupId: string): GroupTeamLink[] =>
    state.entities.groups.syncables[groupId]?.teams ?? Types.EMPTY_ARRAY;

/** The channels that a group of users is linked to. Not related to group channels, which are conversations. */
export const getGroupChannels = (state: GlobalState, groupId: string): GroupChannelLink[] =>
    state.entities.groups.syncables[groupId]?.channels ?? Types.EMPTY_ARRAY;

export const getGroupMembers = (state: GlobalState, groupId: string): UserRecord[] =>
    state.entities.groups.members[groupId]?.members ?? Types.EMPTY_ARRAY;

export const getGroupMemberCount = (state: GlobalState, groupId: string): number =>
    state.entities.groups.members[groupId]?.totalMemberCount ?? 0;

/** Searches the stored groups that can be mentioned in a channel. */
export const searchAssociatedGroupsForReferenceLocal = createSelector(
    [
        (state: GlobalState, _term: string, teamId: string, channelId: string) =>
            getAssociatedGroupsForReference(state, teamId, channelId),
        (_state: GlobalState, term: string) => term,
    ],
    filterGroupsMatchingTerm,
);
