import {loadFromPushNotification} from '@/actions/notifications/open_notification';
import type {NotificationPayload} from '@/model/notifications';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {Thunk} from '@/store/store';
import {dismissAllModalsAndPopToRoot} from '../helpers';
import {openThread} from './open_thread';

/**
 * Loads and opens the channel of a notification, and its thread if collapsed threads are on. `showMainScreen` closes
 * the screens above the main one, or opens the main one if the notification has started the app.
 */
export const followNotification =
    (
        payload: NotificationPayload,
        showMainScreen: () => unknown = dismissAllModalsAndPopToRoot,
    ): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        await dispatch(loadFromPushNotification({payload}));
        await showMainScreen();
        const {root_id, channel_id = ''} = payload;
        if (root_id && isCollapsedThreadsEnabled(getState())) {
            dispatch(openThread(root_id, channel_id));
        }
    };
