import {getNameInLists} from '@/model/channels/channel_names';
import {getUserIdFromChannelName, isDirectChannel, isGroupChannel} from '@/model/channels/channels';
import {displayUsername} from '@/model/users/users';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {getCurrentUserId, getUsers} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import {getUserIdsInChannels} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {groupBy} from '@/utils/records';
import {getStoredConversations} from './channel_lists';
import {getStoredChannel} from './channels';

/** The ids of the users whose direct channels have the same display name. */
const getNamesakeIds = createIdsSelector(
    [getStoredConversations, getUsers, getCurrentUserId, getTeammateNameDisplaySetting],
    (channels, users, myId, nameDisplay) => {
        const teammates = channels
            .filter(isDirectChannel)
            .map(({name}) => users.get(getUserIdFromChannelName(myId, name)))
            .filter(user => user !== undefined);
        const ofNames = groupBy(teammates, user => displayUsername(user, nameDisplay));
        return [...ofNames.values()].filter(({length}) => length > 1).flatMap(same => same.map(({id}) => id));
    },
);

/** Whether the user's direct channel has the same display name as that of somebody else. */
export const hasNamesake = (state: GlobalState, userId: string): boolean => getNamesakeIds(state).includes(userId);

/** About as many as a narrow sidebar shows of a long name. */
const VISIBLE_LETTERS = 20;

/** By channel id, the members who are not in all group channels that look alike. The rarest ones come first. */
const getDistinctMembersOfGroups = createSelector(
    [getStoredConversations, getUsers, getUserIdsInChannels, getCurrentUserId, getTeammateNameDisplaySetting],
    (channels, profiles, profilesInChannel, currentUserId, nameDisplay) => {
        const groups = channels.filter(isGroupChannel).map(channel => {
            const name = getNameInLists({currentUserId, profiles, profilesInChannel}, nameDisplay, channel);
            return {id: channel.id, name, members: [...new Set(name.split(', '))]};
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
                    return [id, distinct.toSorted((a, b) => countOf(a) - countOf(b)).join(', ')] as const;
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
