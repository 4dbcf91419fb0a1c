import {runInQueue} from '@/actions/run_in_queue';
import type {AsyncAction} from '@/actions/server_call';
import {Preferences} from '@/model/settings/preferences';
import {getNotificationProps} from '@/model/users/notify_props';
import type {UserNotifyProps} from '@/model/users/types';
import {getCurrentUser, getCurrentUserId} from '@/store/selectors/current';
import {updateMe} from './own_profile';
import {buildPreference, savePreferences} from './preferences';

const {CATEGORY_NOTIFICATIONS, EMAIL_INTERVAL, INTERVAL_NEVER} = Preferences;

/** The message after a failed save. */
const SAVE_FAILED = {
    title: 'mobile.notification_settings.save_failed_title',
    text: 'mobile.notification_settings.save_failed_description',
} as const;

const patchNotifyProps =
    (patch: UserNotifyProps): AsyncAction<unknown> =>
    async (dispatch, getState) => {
        const stored = getNotificationProps(getCurrentUser(getState()));
        return dispatch(updateMe({notify_props: {...stored, ...patch}}));
    };

/**
 * Saves changed notification settings, and tells the user if that fails. The server replaces the whole record, so each
 * change waits for the one before and starts from its result.
 */
export const saveNotifyProps =
    (patch: UserNotifyProps): AsyncAction<unknown> =>
    async (dispatch, _getState, {tell}) => {
        const result = await dispatch(runInQueue('notify_props', patchNotifyProps(patch)));
        if (result.error) {
            tell(SAVE_FAILED);
        }
        return result;
    };

/** Saves how often the server sends emails: the interval in seconds, or "0" for never. Tells the user if that fails. */
export const saveEmailInterval = (interval: string): AsyncAction<unknown> =>
    runInQueue('email_interval', async (dispatch, getState, {tell}) => {
        const userId = getCurrentUserId(getState());
        const isOn = interval !== String(INTERVAL_NEVER);
        const preference = buildPreference(CATEGORY_NOTIFICATIONS, userId, EMAIL_INTERVAL, interval);
        const saveInterval = savePreferences(userId, [preference]);
        const saveFlag = runInQueue('notify_props', patchNotifyProps({email: String(isOn)}));

        // If the second request fails, emails must not be on with an interval that the user hasn't chosen.
        const [first, last] = isOn ? [saveInterval, saveFlag] : [saveFlag, saveInterval];
        const {error} = await dispatch(first);
        const result = error ? {error} : await dispatch(last);
        if (result.error) {
            tell(SAVE_FAILED);
        }
        return result;
    });
