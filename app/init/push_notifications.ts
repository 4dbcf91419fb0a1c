import {currentAppState} from '@platform/app_state';
import {markChannelViewedAndRead} from '@/actions/channels/mark_channel_read';
import {loadFromPushNotification} from '@/actions/notifications/open_notification';
import {refreshChannelWithRetry} from '@/actions/posts/loading/load_channel_posts';
import {callServer} from '@/actions/server_call';
import {AppEventEmitter} from '@/model/events';
import type {NotificationPayload} from '@/model/notifications';
import {followNotification} from '@/navigation/open/follow_notification';
import {RuntimeState} from '@/runtime_state';
import {getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';

export const handlePushMessage =
    (payload: NotificationPayload, tapped: boolean): Thunk =>
    (dispatch, getState) => {
        const {type, channel_id: channelId = '', userInfo} = payload;
        if (!getCurrentUserId(getState()) || userInfo?.local) {
            return;
        }
        if (type === 'session') {
            // The message may be late, and the user signed in again: the server's answer ends the session, if it has ended.
            dispatch(callServer(client => client.getMe()));
        } else if (type === 'clear' && channelId) {
            dispatch(markChannelViewedAndRead(channelId, '', false));
        } else if (type === 'message' && channelId) {
            dispatch(refreshChannelWithRetry(channelId));
            if (tapped) {
                dispatch(followNotification(payload));
            } else if (currentAppState() === 'active') {
                AppEventEmitter.emit('NOTIFICATION_IN_APP', {payload});
            }
        }
    };

/** Has the first screen begin with what the user pressed a notification for. That screen opens the thread itself. */
export const beginWithNotification =
    (payload: NotificationPayload): Thunk<Promise<void>> =>
    async dispatch => {
        if (payload.userInfo?.local) {
            return;
        }
        RuntimeState.setStartFromNotification(true);
        await dispatch(loadFromPushNotification({payload}));
        dispatch(loadFromPushNotification({payload}, true, true));
    };
