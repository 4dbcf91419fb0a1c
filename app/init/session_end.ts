import {clear} from '@platform/app_storage';
import {clearCookies} from '@platform/cookies';
import {appVersion, buildNumber, deviceLocales} from '@platform/device';
import {deleteFileCache} from '@platform/file_cache';
import {clearNotifications} from '@platform/local_notifications';
import {close} from '@/actions/live/close';
import {analytics} from '@/analytics';
import {initialState} from '@/store/initial_state';
import type {GlobalState} from '@/store/state';
import {getStore} from '@/store/store_holder';
import {appServices} from './app_services';
import {setupPermanentSidebar} from './permanent_sidebar';

type Step = () => unknown;

/** Whatever goes wrong with one step must not keep the next from its work. */
async function attempt(step: Step): Promise<void> {
    try {
        await step();
    } catch {
        // What can't be reached can't be cleared either.
    }
}

export const clearCookiesAndWebData = (): Promise<void> => attempt(clearCookies);

/** Beside the store, what a user leaves behind on the device. */
const traces: Step[] = [() => analytics.reset(), deleteFileCache, clearCookiesAndWebData, clearNotifications];

/** What the next user may find: the device's own facts, and the server that it was last connected to. */
const freshState = ({entities, views}: GlobalState): GlobalState => ({
    ...initialState,
    app: {build: buildNumber, version: appVersion, previousVersion: appVersion},
    entities: {
        ...initialState.entities,
        general: {...initialState.entities.general, deviceToken: entities.general.deviceToken},
    },
    views: {
        ...initialState.views,
        i18n: {locale: deviceLocales()[0] ?? ''},
        root: {...initialState.views.root, hydrationComplete: true},
        selectServer: {serverUrl: views.selectServer.serverUrl},
    },
});

export function forgetContent(): void {
    const {dispatch, getState} = getStore();
    dispatch({type: 'offline_store_purge', data: freshState(getState())});
}

export async function resetState(): Promise<void> {
    await attempt(clear);
    await setupPermanentSidebar();
    forgetContent();
}

/** Leaves nothing of the user on the device. The session goes first: without it, nobody else gets in. */
export async function endSession(): Promise<void> {
    getStore().dispatch(close());
    await attempt(() => appServices.credentials.removeAppCredentials());
    await Promise.all(traces.map(attempt));
    await resetState();
}
