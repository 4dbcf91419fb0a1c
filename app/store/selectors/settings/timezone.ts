import {getUserCurrentTimezone} from '@/model/users/timezone';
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
 * The current user's time zone. Undefined if the server has time zones disabled, in which case the device's zone
 * applies.
 */
export const getCurrentUserTimezone = (state: GlobalState): string | undefined =>
    isTimezoneEnabled(state) ? getUserCurrentTimezone(getUserTimezone(state, getCurrentUserId(state))) : undefined;
