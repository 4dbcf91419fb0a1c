import {type Rollback, updateOptimistically} from '@/actions/optimistic_update';
import {getRunningQueues, isQueueRunning} from '@/actions/run_in_queue';
import {type AsyncAction, callServer, tellFailure} from '@/actions/server_call';
import type {MessageId} from '@/i18n/messages';
import {type PreferenceRecord, toPreferenceKey} from '@/model/settings/preferences';
import {batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {getMyPreferences as getStoredPreferences} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';

export const buildPreference = (category: string, userId: string, name: string, value = 'true'): PreferenceRecord => ({
    user_id: userId,
    category,
    name,
    value,
});

const find = (state: GlobalState, preference: PreferenceRecord): PreferenceRecord | undefined =>
    getStoredPreferences(state)[toPreferenceKey(preference)];

/** Requests with the same first preference wait for each other. Further ones, such as the open time, change with it. */
const queueOf = ([first]: PreferenceRecord[]): string => `preference ${first && toPreferenceKey(first)}`;

/**
 * Call this before a request for the preferences. The returned function adds to the answer what the user has changed
 * during the request, or was still saving when it began.
 */
export const startPreferenceMerge =
    (): Thunk<(received: PreferenceRecord[]) => PreferenceRecord[]> => (_dispatch, getState, services) => {
        const before = getState();
        const running = getRunningQueues(services);
        return received => {
            const now = getState();
            const isUnchanged = (preference: PreferenceRecord) =>
                find(before, preference) === find(now, preference) && !running.has(queueOf([preference]));
            const changed = Object.values(getStoredPreferences(now)).filter(stored => !isUnchanged(stored));
            return [...received.filter(isUnchanged), ...changed];
        };
    };

/** Rolls back a refused change, except for preferences that have changed again since. */
const rollBack =
    (preferences: PreferenceRecord[]): Rollback =>
    (before, changed) =>
    (dispatch, getState) => {
        const undone = preferences.filter(preference => find(getState(), preference) === find(changed, preference));
        const restored = undone.flatMap(preference => find(before, preference) ?? []);
        dispatch(
            batchActions([
                {type: 'DELETED_PREFERENCES', data: undone},
                {type: 'RECEIVED_PREFERENCES', data: restored},
            ]),
        );
    };

/**
 * Returns the preferences of an event without those that the user is changing, as the event may repeat an earlier choice.
 */
export const withoutChanging =
    (preferences: PreferenceRecord[]): Thunk<PreferenceRecord[]> =>
    (_dispatch, _getState, services) =>
        preferences.filter(preference => !isQueueRunning(services, queueOf([preference])));

/** Optimistic update: changes the preferences at once, and restores them if the request fails. */
const changePreferences =
    (
        type: 'RECEIVED_PREFERENCES' | 'DELETED_PREFERENCES',
        userId: string,
        preferences: PreferenceRecord[],
    ): AsyncAction =>
    dispatch => {
        // The rollback tells the records of different saves apart by their identity.
        const data = preferences.map(preference => ({...preference}));
        const send = type === 'RECEIVED_PREFERENCES' ? 'savePreferences' : 'deletePreferences';
        return dispatch(
            updateOptimistically(
                {type, data},
                callServer(client => client[send](userId, data).then(() => true as const), {report: false}),
                rollBack(data),
                queueOf(data),
            ),
        );
    };

export const savePreferences = (userId: string, preferences: PreferenceRecord[]): AsyncAction =>
    changePreferences('RECEIVED_PREFERENCES', userId, preferences);

export const deletePreferences = (userId: string, preferences: PreferenceRecord[]): AsyncAction =>
    changePreferences('DELETED_PREFERENCES', userId, preferences);

/** Saves a choice of the user. If the request fails, the choice is rolled back, and an alert names the setting. */
export const saveSetting =
    (category: string, name: string, value: string, title: MessageId): AsyncAction =>
    (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        return dispatch(tellFailure(savePreferences(userId, [buildPreference(category, userId, name, value)]), title));
    };
