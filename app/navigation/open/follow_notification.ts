import {loadFromPushNotification} from '@/actions/notifications/open_notification';
import type {NotificationPayload} from '@/model/notifications';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {Thunk} from '@/store/store';
import {dismissAllModalsAndPopToRoot} from '../helpers';
import {openThread} from './open_thread';

/**
 * Opens the channel or thread of a notification. When the notification has started the app, `showMainScreen` opens the
 * main screen; in a running app, it closes all screens above that.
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
