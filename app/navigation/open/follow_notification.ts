import {loadFromPushNotification} from '@/actions/notifications/open_notification';
import {wait} from '@/actions/until_answered';
import {AppEventEmitter} from '@/model/events';
import type {NotificationPayload} from '@/model/notifications';
import {PostListLocations} from '@/model/posts/constants';
import {getCurrentChannelId} from '@/store/selectors/current';
import {isPostSelected} from '@/store/selectors/posts/posts';
import type {Thunk} from '@/store/store';
import {dismissAllModalsAndPopToRoot} from '../helpers';
import {openThread} from './open_thread';

/** The time for which the app may show only its logo. */
const MAX_START_DELAY_MS = 1000;

/**
 * Closes the screens above the main one. Then loads and opens the channel of a notification and, if collapsed threads
 * are on, its thread. That stays closed if its channel can't be loaded, or if the user opens another one or goes on
 * writing meanwhile. `openMainScreen` is for a notification that has started the app. It is called once the channel is
 * loaded, but after a second at the latest.
 */
export const followNotification =
    (payload: NotificationPayload, openMainScreen?: () => void): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const {root_id = '', channel_id = ''} = payload;
        const isReturning = !openMainScreen && getCurrentChannelId(getState()) === channel_id;
        if (!openMainScreen) {
            await dismissAllModalsAndPopToRoot();
        }
        const loading = dispatch(loadFromPushNotification({payload}));
        if (openMainScreen) {
            await Promise.race([loading, wait(MAX_START_DELAY_MS)]);
            openMainScreen();
        }
        await loading;
        if (isPostSelected(getState(), root_id)) {
            dispatch(openThread(root_id, channel_id));
        } else if (isReturning) {
            // The user may have scrolled to older posts.
            AppEventEmitter.emit('scroll-to-bottom', PostListLocations.CHANNEL);
        }
    };
