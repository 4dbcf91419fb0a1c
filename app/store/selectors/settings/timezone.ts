import type {UserTimezone} from '@/model/users/types';
import {getConfig} from '@/store/selectors/config';
import {createSelector} from '@/store/selectors/create_selector';
import {getCurrentUserId} from '@/store/selectors/current';
import {getUser} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';

export const isTimezoneEnabled = (state: GlobalState): boolean => getConfig(state).ExperimentalTimezone === 'true';

export const getUserTimezone = createSelector(
    [(state: GlobalState, userId: string) => getUser(state, userId)?.timezone],
    (timezone): UserTimezone & {useAutomaticTimezone: boolean} =>
        timezone
            ? {...timezone, useAutomaticTimezone: timezone.useAutomaticTimezone === 'true'}
            : {useAutomaticTimezone: true, automaticTimezone: '', manualTimezone: ''},
);

/**
 * The time zone in which the app shows times. Empty for that of the device, unless it has changed since the start. The
 * stored automatic zone can be that of another device.
 */
export function getCurrentUserTimezone(state: GlobalState): string {
    const {useAutomaticTimezone, manualTimezone} = getUserTimezone(state, getCurrentUserId(state));
    return isTimezoneEnabled(state) && !useAutomaticTimezone ? manualTimezone : state.device.timezone;
}
