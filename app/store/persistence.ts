import {onAppStateChange} from '@platform/app_state';
import type {Services} from '@/services';
import {sameContent} from '@/utils/records';
import {tryCleanUp} from './cleanup';
import {captureException, LOGGER_SCRIPT_WARNING} from './crash_reporting';
import {fromDocument, toDocument} from './persistence/document';
import {migrateLegacyState} from './persistence/legacy_state';
import type {KeyValueStorageAdapter} from './persistence/storage_adapter';
import {syncLocalData} from './persistence/sync_local_data';
import {getCurrentUserId} from './selectors/current';
import type {AppStore, Persistor} from './store';

export interface PersistenceSettings {
    storage: KeyValueStorageAdapter;
    key: string;
    /** Milliseconds from a change to its writing. */
    throttle: number;
    /** Milliseconds after which the app starts without the stored tree. */
    timeout: number;
}

/** Returns nothing when the storage fails or takes too long, so that the app starts in any case. */
function read({storage, key, timeout}: PersistenceSettings): Promise<unknown> {
    return new Promise(resolve => {
        const timer = setTimeout(resolve, timeout);
        storage
            .getItem(key)
            .then(resolve, () => resolve(undefined))
            .finally(() => clearTimeout(timer));
    });
}

/** Writes the tree after each change, cleaned up as the next start would do it. */
function startWriting(store: AppStore, {storage, key, throttle}: PersistenceSettings): Persistor['flush'] {
    let written: unknown;
    /** The user whose data is stored. */
    let owner = '';
    let running: Promise<void> | undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;

    const isWritten = () => sameContent(written, toDocument(store.getState()));

    async function write() {
        if (isWritten()) {
            return;
        }
        const state = store.getState();
        written = toDocument(state);
        const user = getCurrentUserId(state);
        // Removing the key keeps other tabs from writing back the data of a user who has signed out.
        const removal = owner && user !== owner ? storage.removeItem(key) : undefined;
        owner = user;
        try {
            await Promise.all([removal, storage.setItem(key, toDocument(tryCleanUp(state, store)))]);
        } catch (error) {
            written = undefined;
            captureException(error, LOGGER_SCRIPT_WARNING, store);
        }
    }

    async function flush() {
        while (running) {
            await running;
        }
        running = write().finally(() => {
            running = undefined;
        });
        await running;
    }

    store.subscribe(() => {
        const user = getCurrentUserId(store.getState());
        owner ||= user;
        if (user !== owner) {
            flush();
        } else if (!timer && !isWritten()) {
            timer = setTimeout(() => {
                timer = undefined;
                flush();
            }, throttle);
        }
    });
    onAppStateChange(state => {
        if (state === 'background') {
            // The page may be closed before a running write has ended.
            write();
        }
    });
    return flush;
}

/** Restores the stored tree, and from then on keeps it up to date on the device. */
export function persist(store: AppStore, settings: PersistenceSettings, services: Services): Persistor {
    let flush: Persistor['flush'] = async () => undefined;
    async function start() {
        const payload = fromDocument(await read(settings));
        const userId = payload?.entities?.users.currentUserId ?? '';
        const startSync = await syncLocalData(store, settings.storage, services, userId);
        flush = startWriting(store, settings);
        store.dispatch({type: 'persist/RESTORE', payload});
        startSync();
        await migrateLegacyState(store, flush);
        store.dispatch({type: 'app/REHYDRATED'});
    }
    start();
    return {flush: () => flush()};
}
