import {readElsewhere} from '@/actions/channels/mark_channel_read';
import {isCurrentChannelOpen} from '@/actions/channels/opened_channel';
import {recountChannel} from '@/actions/channels/recount_channel';
import {selectInitialChannel} from '@/actions/channels/switch_channel';
import {startLoad} from '@/actions/loads';
import {setBadgeCountByMentions} from '@/actions/notifications/badge';
import {newestChannelPosts} from '@/actions/posts/loading/load_channel_posts';
import {callServer} from '@/actions/server_call';
import {AppEventEmitter} from '@/model/events';
import type {NotificationPayload, PushNotification} from '@/model/notifications';
import {followNotification} from '@/navigation/open/follow_notification';
import {RuntimeState} from '@/runtime_state';
import {batchActions} from '@/store/actions';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';

/**
 * Handles a notification while the app is running, unless the app itself has scheduled it. A new message is loaded, and
 * opened if the user has tapped the notification or shown in a banner if the app is in the foreground. A channel that
 * was read on another device is marked as read, but not if only one of its threads was read there. If the session has
 * ended, the user is signed out.
 */
export const handleNotification =
    (notification: PushNotification): Thunk =>
    (dispatch, getState) => {
        const {payload = {}, foreground, userInteraction} = notification;
        const {type, channel_id: channelId = '', userInfo} = payload;
        if (!getCurrentUserId(getState()) || userInfo?.local) {
            return;
        }
        if (type === 'session') {
            // The user may have signed in again since. If the session has really ended, this request signs out.
            dispatch(callServer(client => client.getMe()));
        } else if (type === 'clear' && channelId && !payload.root_id) {
            dispatch(batchActions(readElsewhere(getState(), channelId)));
            // The notification may be late, and posts may have arrived since the user read the channel.
            dispatch(recountChannel(channelId));
        } else if (type === 'message' && channelId) {
            dispatch(startLoad(newestChannelPosts(channelId)));
            if (userInteraction) {
                dispatch(followNotification(payload));
            } else if (foreground) {
                dispatch(setBadgeCountByMentions());
                AppEventEmitter.emit('NOTIFICATION_IN_APP', notification);
            }
        }
    };

export const onNotificationOpened = (payload: NotificationPayload): Thunk =>
    handleNotification({payload, userInteraction: true});

export const onNotificationReceivedForeground = (payload: NotificationPayload): Thunk =>
    handleNotification({payload, foreground: true});

export const onNotificationReceivedBackground = (payload: NotificationPayload): Thunk => handleNotification({payload});

/**
 * Opens the channel or thread of the notification that started the app. If that fails, opens the channel viewed last.
 * `showMainScreen` opens the main screen.
 */
export const startFromNotification =
    (payload: NotificationPayload, showMainScreen: () => void): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        RuntimeState.setStartFromNotification(true);
        await dispatch(followNotification(payload, showMainScreen)).finally(() =>
            RuntimeState.setStartFromNotification(false),
        );
        if (!dispatch(isCurrentChannelOpen())) {
            await dispatch(selectInitialChannel(getCurrentTeamId(getState())));
        }
    };
