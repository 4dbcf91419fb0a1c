import {cancelAllLocalNotifications, scheduleNotification} from '@platform/local_notifications';
import type {FormatText} from '@/i18n/use_text';
import {getConfig} from '@/store/selectors/config';
import {getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {DAY_MS} from '@/utils/days';
import {getSessions} from './account';

/**
 * Schedules a notification of this device for the time when the new session expires. If the server extends sessions
 * that are in use, removes scheduled notifications instead.
 */
export const scheduleExpiredNotification =
    (text: FormatText): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const {ExtendSessionLengthWithActivity, SiteName: siteName} = getConfig(getState());
        if (ExtendSessionLengthWithActivity === 'true') {
            await cancelAllLocalNotifications();
            return;
        }
        const {data: sessions = []} = await dispatch(getSessions(getCurrentUserId(getState())));
        const [newest] = sessions.toSorted((a, b) => b.create_at - a.create_at);
        if (newest?.expires_at) {
            const daysCount = Math.ceil(Math.abs(newest.expires_at - Date.now()) / DAY_MS);
            await scheduleNotification({
                fireDate: newest.expires_at,
                body: text('mobile.session_expired', {siteName, daysCount}),
                userInfo: {local: true},
            });
        }
    };
