import {type AsyncAction, bindClientFunc, callServer} from '@/actions/server_call';
import {applyAndUndo, type Undo} from '@/actions/undo';
import {keyOfPreference, type PreferenceRecord, Preferences} from '@/model/settings/preferences';
import type {Theme} from '@/model/themes/types';
import {batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {getMyPreferences as getStoredPreferences} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';

export const buildPreference = (category: string, userId: string, name: string, value = 'true'): PreferenceRecord => ({
    user_id: userId,
    category,
    name,
    value,
});

export const getMyPreferences = () =>
    bindClientFunc<PreferenceRecord[]>({
        clientFunc: client => client.getMyPreferences(),
        onSuccess: 'RECEIVED_ALL_PREFERENCES',
    });

const find = (state: GlobalState, preference: PreferenceRecord): PreferenceRecord | undefined =>
    getStoredPreferences(state)[keyOfPreference(preference)];

/** Takes from an answer what the user chose otherwise while it was on its way: it may know nothing of it. */
export function withNewerChoices(
    asked: GlobalState,
    now: GlobalState,
    received: PreferenceRecord[],
): PreferenceRecord[] {
    const isOld = (preference: PreferenceRecord) => find(asked, preference) === find(now, preference);
    return [...received.filter(isOld), ...Object.values(getStoredPreferences(now)).filter(stored => !isOld(stored))];
}

/** What refused values had taken the place of: the next choice may have found one of them, and be refused as well. */
const predecessors = new WeakMap<PreferenceRecord, PreferenceRecord | undefined>();

const lastAccepted = (preference?: PreferenceRecord): PreferenceRecord | undefined =>
    preference && predecessors.has(preference) ? lastAccepted(predecessors.get(preference)) : preference;

/** Leaves alone what was chosen anew since. */
const restore =
    (preferences: PreferenceRecord[]): Undo =>
    (before, changed) =>
    (dispatch, getState) => {
        for (const preference of preferences) {
            const refused = find(changed, preference);
            const former = find(before, preference);
            if (refused && refused !== former) {
                predecessors.set(refused, former);
            }
        }
        const undone = preferences.filter(preference => find(getState(), preference) === find(changed, preference));
        const restored = undone.flatMap(preference => lastAccepted(find(before, preference)) ?? []);
        dispatch(
            batchActions([
                {type: 'DELETED_PREFERENCES', data: undone},
                {type: 'RECEIVED_PREFERENCES', data: restored},
            ]),
        );
    };

/** The new values hold at once, so that whoever asks right after the call finds them. */
export function savePreferences(userId: string, preferences: PreferenceRecord[]): AsyncAction {
    // Each save has records of its own, by which a refusal tells them from those of other saves.
    const data = preferences.map(preference => ({...preference}));
    return applyAndUndo(
        {type: 'RECEIVED_PREFERENCES', data},
        callServer(client => client.savePreferences(userId, data).then(() => true as const), {report: false}),
        restore(data),
    );
}

export const deletePreferences = (userId: string, preferences: PreferenceRecord[]): AsyncAction =>
    applyAndUndo(
        {type: 'DELETED_PREFERENCES', data: preferences},
        callServer(client => client.deletePreferences(userId, preferences).then(() => true as const), {report: false}),
        restore(preferences),
    );

/** Saves what the user chose in the settings, and says so when the server refuses: it is not chosen any more then. */
export const saveSetting =
    (category: string, name: string, value: string): AsyncAction =>
    async (dispatch, getState, {tell}) => {
        const userId = getCurrentUserId(getState());
        const result = await dispatch(savePreferences(userId, [buildPreference(category, userId, name, value)]));
        if (result.error) {
            tell({text: 'mobile.failed_network_action.teams_title', error: result.error});
        }
        return result;
    };

/** Without a team, the theme holds wherever no team has one of its own. */
export const saveTheme = (teamId: string, theme: Theme) =>
    saveSetting(Preferences.CATEGORY_THEME, teamId, JSON.stringify(theme));
