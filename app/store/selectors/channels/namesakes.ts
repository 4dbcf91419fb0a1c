import {getGroupMemberIds, getNameInLists} from '@/model/channels/channel_names';
import {getUserIdFromChannelName, isDirectChannel, isGroupChannel} from '@/model/channels/channels';
import type {UserRecord} from '@/model/users/types';
import {displayUsername} from '@/model/users/users';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {getCurrentUserId, getUsers} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import {getUserIdsInChannels} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {byId, groupBy} from '@/utils/records';
import {isolate} from '@/utils/right_to_left';
import {getStoredConversations} from './channel_lists';
import {getStoredChannel} from './channels';

/** Returns the ids of the users who have the same display name as another one. */
function findNamesakes(users: readonly UserRecord[], nameDisplay: string): string[] {
    const ofNames = groupBy(users, user => displayUsername(user, nameDisplay));
    return [...ofNames.values()].filter(({length}) => length > 1).flatMap(same => same.map(byId));
}

const getNamesakesInSidebar = createIdsSelector(
    [getStoredConversations, getUsers, getCurrentUserId, getTeammateNameDisplaySetting],
    (channels, users, myId, nameDisplay) =>
        findNamesakes(
            channels.filter(isDirectChannel).flatMap(({name}) => users.get(getUserIdFromChannelName(myId, name)) ?? []),
            nameDisplay,
        ),
);

/** Only for search results, because comparing thousands of users takes some milliseconds. */
const getAllNamesakes = createIdsSelector([getUsers, getTeammateNameDisplaySetting], (users, nameDisplay) =>
    findNamesakes(users.values(), nameDisplay),
);

/** Whether somebody else has the same display name: another user with a direct channel or, in a search, any user. */
export const hasNamesake = (state: GlobalState, userId: string, isSearch = false): boolean =>
    (isSearch ? getAllNamesakes : getNamesakesInSidebar)(state).includes(userId);

/** About as many as a narrow sidebar shows of a long name. */
const VISIBLE_LETTERS = 20;

/** By channel id, the members who are not in all group channels that look alike. The rarest ones come first. */
const getDistinctMembersOfGroups = createSelector(
    [getStoredConversations, getUsers, getUserIdsInChannels, getCurrentUserId, getTeammateNameDisplaySetting],
    (channels, profiles, profilesInChannel, currentUserId, nameDisplay) => {
        const users = {currentUserId, profiles, profilesInChannel};
        const nameOf = (userId: string) => isolate(displayUsername(profiles.get(userId), nameDisplay));
        const groups = channels.filter(isGroupChannel).flatMap(channel => {
            const ids = getGroupMemberIds(users, channel);
            const name = getNameInLists(users, nameDisplay, channel);
            return ids ? {id: channel.id, name, members: [...ids].filter(id => id !== currentUserId)} : [];
        });
        const alike = [...groupBy(groups, ({name}) => name.slice(0, VISIBLE_LETTERS)).values()];
        return new Map(
            alike.flatMap(same => {
                const groupsOf = groupBy(
                    same.flatMap(({members}) => members),
                    member => member,
                );
                const countOf = (member: string) => groupsOf.get(member)?.length ?? 0;
                return same.map(({id, members}) => {
                    const distinct = members.filter(member => countOf(member) < same.length);
                    const rarestFirst = distinct.toSorted((a, b) => countOf(a) - countOf(b));
                    return [id, rarestFirst.map(nameOf).join(', ')] as const;
                });
            }),
        );
    },
);

/**
 * Returns the names of the members who tell a group channel apart from others that look alike, because their names
 * begin with the same people and are cut off. Empty if there are none.
 */
export function getDistinctMembers(state: GlobalState, channelId: string): string {
    const channel = getStoredChannel(state, channelId);
    // Comparing the groups takes long. Without this condition, each start of the app would do it for the open channel.
    return (channel && isGroupChannel(channel) && getDistinctMembersOfGroups(state).get(channelId)) || '';
}
