import {loadFromPushNotification} from '@/actions/notifications/open_notification';
import {AppEventEmitter} from '@/model/events';
import type {NotificationPayload} from '@/model/notifications';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {Thunk} from '@/store/store';
import {dismissAllModals, popToRoot} from '../helpers';
import {openThread} from './open_thread';

/** Goes to the message that a notification tells of, whatever lies above its channel. */
export const followNotification =
    (payload: NotificationPayload): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        AppEventEmitter.emit('CLOSE_MAIN_SIDEBAR');
        AppEventEmitter.emit('CLOSE_SETTINGS_SIDEBAR');
        await dismissAllModals();
        await popToRoot();
        await dispatch(loadFromPushNotification({payload}));
        const {root_id, channel_id = ''} = payload;
        if (root_id && isCollapsedThreadsEnabled(getState())) {
            dispatch(openThread(root_id, channel_id));
        }
    };
