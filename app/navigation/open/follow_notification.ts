import {loadFromPushNotification} from '@/actions/notifications/open_notification';
import type {NotificationPayload} from '@/model/notifications';
import {isPostSelected} from '@/store/selectors/posts/posts';
import type {Thunk} from '@/store/store';
import {dismissAllModalsAndPopToRoot} from '../helpers';
import {openThread} from './open_thread';

/**
 * Closes the screens above the main one. Then loads and opens the channel of a notification and, if collapsed threads
 * are on, its thread. That stays closed if its channel can't be loaded, or if the user opens another one meanwhile.
 * `openMainScreen` is for a notification that has started the app, and is called once the channel is loaded.
 */
export const followNotification =
    (payload: NotificationPayload, openMainScreen?: () => void): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        if (!openMainScreen) {
            await dismissAllModalsAndPopToRoot();
        }
        await dispatch(loadFromPushNotification({payload}));
        openMainScreen?.();
        const {root_id = '', channel_id = ''} = payload;
        if (isPostSelected(getState(), root_id)) {
            dispatch(openThread(root_id, channel_id));
        }
    };
