import {rescueFailedPosts} from '@/actions/drafts/save_draft';
import {clearLostNotifications} from '@/actions/notifications/clear_notifications';
import {findChannels} from '@/model/channels/channels';
import type {ActionOf} from '@/store/actions';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';

/**
 * Returns the actions that remove channels which the user has lost, with their posts. Also removes their notifications.
 * Failed posts there become drafts, and an alert says so.
 */
export const removeLostChannels =
    (channelIds: string[]): Thunk<ActionOf<'LEAVE_CHANNEL'>[]> =>
    (dispatch, getState) => {
        dispatch(rescueFailedPosts(...channelIds));
        clearLostNotifications(channelIds);
        const user_id = getCurrentUserId(getState());
        return findChannels(getAllChannels(getState()), channelIds).map(channel => ({
            type: 'LEAVE_CHANNEL',
            data: {...channel, user_id},
        }));
    };
