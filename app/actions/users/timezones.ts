import {runInQueue} from '@/actions/run_in_queue';
import {bindClientFunc} from '@/actions/server_call';
import type {UserRecord} from '@/model/users/types';
import {getCurrentUser} from '@/store/selectors/current';
import {getUserTimezone} from '@/store/selectors/settings/timezone';
import type {Thunk} from '@/store/store';
import {updateMe} from './own_profile';

/** Saves the user's time zone after earlier changes of it, so that a slow one doesn't undo the next. */
export const saveTimezone = (timezone: UserRecord['timezone']) => runInQueue('timezone', updateMe({timezone}));

/** Saves the device's time zone for users with an automatic time zone. */
export const autoUpdateTimezone =
    (deviceZone: string): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const user = getCurrentUser(getState());
        if (!user) {
            return;
        }
        const {useAutomaticTimezone, automaticTimezone, manualTimezone} = getUserTimezone(getState(), user.id);
        if (useAutomaticTimezone && automaticTimezone !== deviceZone) {
            const timezone = {useAutomaticTimezone: 'true', automaticTimezone: deviceZone, manualTimezone};
            dispatch(saveTimezone(timezone));
        }
    };

/** Loads the names of the time zones that the server knows, and stores them. */
export const getSupportedTimezones = () =>
    bindClientFunc<string[]>({
        clientFunc: client => client.getTimezones(),
        onRequest: 'SUPPORTED_TIMEZONES_REQUEST',
        onSuccess: ['SUPPORTED_TIMEZONES_RECEIVED', 'SUPPORTED_TIMEZONES_SUCCESS'],
        onFailure: 'SUPPORTED_TIMEZONES_FAILURE',
    });
