import {clear} from '@platform/app_storage';
import {clearCookies} from '@platform/cookies';
import {appVersion, buildNumber, deviceLocales} from '@platform/device';
import {deleteFileCache} from '@platform/file_cache';
import {clearNotifications} from '@platform/local_notifications';
import {close} from '@/actions/live/close';
import {analytics} from '@/analytics';
import {initialState} from '@/store/initial_state';
import {getCurrentUserId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';

type Step = () => unknown;

/** Whatever goes wrong with one step must not keep the next from its work. */
async function attempt(step: Step): Promise<unknown> {
    try {
        return await step();
    } catch {
        // What can't be reached can't be cleared either.
        return undefined;
    }
}

export const clearCookiesAndWebData = () => attempt(clearCookies);

/** Beside the store, what a user leaves behind on the device. */
const traces: Step[] = [() => analytics.reset(), deleteFileCache, clearNotifications];

/** What the next user may find: the device's own facts, the server that it was last connected to, and a link to follow. */
function freshState(state: GlobalState): GlobalState {
    const {device, entities, views} = state;
    return {
        ...initialState,
        app: {build: buildNumber, version: appVersion, previousVersion: appVersion},
        device,
        entities: {
            ...initialState.entities,
            general: {...initialState.entities.general, deviceToken: entities.general.deviceToken},
        },
        views: {
            ...initialState.views,
            i18n: {locale: deviceLocales()[0] ?? ''},
            root: {
                ...initialState.views.root,
                hydrationComplete: true,
                // Whoever opened it while nobody was signed in is about to sign in.
                deepLinkURL: getCurrentUserId(state) ? '' : views.root.deepLinkURL,
            },
            selectServer: {serverUrl: views.selectServer.serverUrl},
        },
    };
}

export const forgetContent = (): Thunk => (dispatch, getState) => {
    dispatch({type: 'offline_store_purge', data: freshState(getState())});
};

export const resetState = (): Thunk<Promise<void>> => async dispatch => {
    await attempt(clear);
    dispatch(forgetContent());
};

/** Leaves nothing of the user on the device. The session goes first: without it, nobody else gets in. */
export const endSession =
    (): Thunk<Promise<void>> =>
    async (dispatch, _getState, {credentials}) => {
        dispatch(close());
        const isReplaced = (await attempt(() => credentials.removeAppCredentials())) === false;
        await Promise.all(traces.map(attempt));
        if (isReplaced) {
            // The rest of what is on the device belongs to whoever signed in in another tab.
            dispatch(forgetContent());
            return;
        }
        await clearCookiesAndWebData();
        await dispatch(resetState());
    };
