import {getAllKeys, getItem, removeItem} from '@platform/app_storage';
import {appVersion, buildNumber} from '@platform/device';
import type {GlobalState} from '@/store/state';
import type {AppStore, Persistor} from '../store';

/** Earlier versions of the app stored each slice under its own key in `app_storage`. */
const KEY_PREFIX = 'slice:';

/** Reads the slices that an earlier version of the app stored, up to the first damaged one. */
export async function getStoredState(): Promise<{storeKeys: string[]; restoredState: Partial<GlobalState>}> {
    const storeKeys: string[] = [];
    const restoredState: Partial<GlobalState> = {};
    try {
        for (const key of (await getAllKeys()).filter(name => name.startsWith(KEY_PREFIX))) {
            Object.assign(restoredState, {[key.slice(KEY_PREFIX.length)]: JSON.parse((await getItem(key)) ?? '')});
            storeKeys.push(key);
        }
    } catch {
        // The slices that were read are still used.
    }
    return {storeKeys, restoredState};
}

/**
 * Replaces the state by the one that an earlier version of the app stored, if there is one, and deletes its entries.
 */
export async function migrateLegacyState(store: AppStore, flush: Persistor['flush']): Promise<void> {
    const {storeKeys, restoredState} = await getStoredState();
    if (!storeKeys.length) {
        return;
    }
    const {app, views} = restoredState;
    store.dispatch({
        type: 'offline_store_purge',
        data: {
            ...restoredState,
            app: {build: buildNumber, version: appVersion, previousVersion: app?.version},
            views: {...views, root: {deepLinkURL: '', hydrationComplete: false}},
        },
    });
    await flush();
    await Promise.all(storeKeys.map(removeItem));
}
