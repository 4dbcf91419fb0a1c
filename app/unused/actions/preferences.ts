import {type AsyncAction, bindClientFunc} from '@/actions/server_call';
import {deletePreferences} from '@/actions/users/preferences';
import {getPreferencesByCategory, type PreferenceRecord, Preferences} from '@/model/settings/preferences';
import {getConfig} from '@/store/selectors/config';
import {getCurrentUserId} from '@/store/selectors/current';
import {
    getCollapsedThreadsPreference,
    getMyPreferences as getStoredPreferences,
} from '@/store/selectors/settings/preferences';

/** Loads all preferences of the user into the store. */
export const getMyPreferences = () =>
    bindClientFunc<PreferenceRecord[]>({
        clientFunc: client => client.getMyPreferences(),
        onSuccess: 'RECEIVED_ALL_PREFERENCES',
    });

/** Deletes the themes of single teams, so that every team has the common one. */
export const deleteTeamSpecificThemes = (): AsyncAction => async (dispatch, getState) => {
    const themes = getPreferencesByCategory(getStoredPreferences(getState()), Preferences.CATEGORY_THEME);
    themes.delete('');
    return themes.size ? dispatch(deletePreferences(getCurrentUserId(getState()), [...themes.values()])) : {data: true};
};

/**
 * Checks whether received preferences change the user's choice of collapsed reply threads. If so, stores all of them,
 * emits `crt_preference_changed`, and resolves to true. Otherwise, stores nothing. The app itself uses
 * `onCollapsedThreadsChanged`.
 */
export const handleCRTPreferenceChange =
    (preferences: PreferenceRecord[]): AsyncAction<boolean> =>
    async (dispatch, getState, {events}) => {
        const state = getState();
        const choice = preferences.find(({name}) => name === Preferences.COLLAPSED_REPLY_THREADS)?.value;
        const isSupported = getConfig(state).CollapsedThreads !== undefined;
        if (choice === undefined || !isSupported || choice === getCollapsedThreadsPreference(state)) {
            return {data: false};
        }
        dispatch({type: 'RECEIVED_PREFERENCES', data: preferences});
        events.emit('crt_preference_changed', choice);
        return {data: true};
    };
