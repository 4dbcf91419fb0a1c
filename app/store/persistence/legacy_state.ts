import {getAllKeys, getItem, removeItem} from '@platform/app_storage';
import {appVersion, buildNumber} from '@platform/device';
import type {GlobalState} from '@/store/state';
import type {AppStore, Persistor} from '../store';

/** Earlier versions kept each slice by itself among the device's small settings. */
const PREFIX = 'slice:';

/** Reads up to the first entry that cannot be read; what came before it is worth keeping. */
export async function getStoredState(): Promise<{storeKeys: string[]; restoredState: Partial<GlobalState>}> {
    const storeKeys: string[] = [];
    const restoredState: Partial<GlobalState> = {};
    try {
        for (const key of (await getAllKeys()).filter(name => name.startsWith(PREFIX))) {
            Object.assign(restoredState, {[key.slice(PREFIX.length)]: JSON.parse((await getItem(key)) ?? '')});
            storeKeys.push(key);
        }
    } catch {
        // The rest stays where it is.
    }
    return {storeKeys, restoredState};
}

/** Puts what an earlier version left in place of the tree, once. */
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
