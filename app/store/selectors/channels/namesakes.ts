import {getUserIdFromChannelName, isDirectChannel} from '@/model/channels/channels';
import {displayUsername} from '@/model/users/users';
import {createIdsSelector} from '@/store/selectors/create_selector';
import {getCurrentUserId, getUsers} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import {groupBy} from '@/utils/records';
import {getStoredConversations} from './channel_lists';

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
