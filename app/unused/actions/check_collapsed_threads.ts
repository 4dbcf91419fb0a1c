import type {AsyncAction} from '@/actions/server_call';
import {type PreferenceRecord, Preferences} from '@/model/settings/preferences';
import {getConfig} from '@/store/selectors/config';
import {getCollapsedThreadsPreference} from '@/store/selectors/settings/preferences';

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
