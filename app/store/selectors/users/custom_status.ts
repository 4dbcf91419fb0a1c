import {Preferences} from '@/model/settings/preferences';
import type {UserCustomStatus} from '@/model/users/types';
import {getConfig, getServerVersion} from '@/store/selectors/config';
import {createSelector} from '@/store/selectors/create_selector';
import {getCurrentUserId} from '@/store/selectors/current';
import {get} from '@/store/selectors/settings/preferences';
import {getUser} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {parseJson} from '@/utils/json';
import {isMinimumServerVersion} from '@/utils/version';

export const isCustomStatusEnabled = (state: GlobalState): boolean =>
    getConfig(state).EnableCustomUserStatuses === 'true' && isMinimumServerVersion(getServerVersion(state), 5, 36);

export const isCustomStatusExpirySupported = (state: GlobalState): boolean =>
    isMinimumServerVersion(getServerVersion(state), 5, 37);

/** Creates a selector for the custom status of a user, or of the signed-in user without an id. It may have expired. */
export const makeGetCustomStatus = () =>
    createSelector(
        [
            (state: GlobalState, userId?: string) =>
                getUser(state, userId || getCurrentUserId(state))?.props?.customStatus ?? '',
        ],
        (stored): UserCustomStatus | undefined => parseJson<UserCustomStatus | false>(stored) || undefined,
    );

/** Whether a custom status has expired. True without a status, false for a status without a duration. */
export function isCustomStatusExpired(_state: GlobalState, status?: UserCustomStatus | null): boolean {
    if (!status) {
        return true;
    }
    return Boolean(status.duration) && (!status.expires_at || Date.now() >= Date.parse(status.expires_at));
}

export const getRecentCustomStatuses = createSelector(
    [(state: GlobalState) => get(state, Preferences.CATEGORY_CUSTOM_STATUS, Preferences.NAME_RECENT_CUSTOM_STATUSES)],
    (stored): UserCustomStatus[] => parseJson<UserCustomStatus[]>(stored) ?? [],
);
