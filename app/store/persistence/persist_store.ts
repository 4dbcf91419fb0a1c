import {onAppStateChange} from '@platform/app_state';
import type {Services} from '@/services';
import {tryCleanUpState} from '@/store/cleanup/clean_up_state';
import {captureException, LOGGER_SCRIPT_WARNING} from '@/store/crash_reporting';
import {getCurrentUserId} from '@/store/selectors/current';
import type {AppStore, Persistor} from '@/store/store';
import {sameContent} from '@/utils/records';
import {migrateLegacyState} from './legacy_state';
import {readPersistedState, toPersistedState} from './persisted_state';
import type {KeyValueStorageAdapter} from './storage_adapter';
import {syncLocalData} from './sync_local_data';

export interface PersistenceSettings {
    storage: KeyValueStorageAdapter;
    key: string;
    /** The time from a change of the state until it is written. */
    throttleMs: number;
    /** The time after which the app starts without the stored state. */
    timeoutMs: number;
}

/** The time until a failed write is repeated. It writes the whole state, which is slow, and the storage may be full. */
const RETRY_MS = 30_000;

/**
 * Reads the stored state. Returns undefined if the storage fails or takes too long, so that the app starts in any case.
 */
function readWithTimeout({storage, key, timeoutMs}: PersistenceSettings): Promise<unknown> {
    return new Promise(resolve => {
        const timer = setTimeout(resolve, timeoutMs);
        storage
            .getItem(key)
            .then(resolve, () => resolve(undefined))
            .finally(() => clearTimeout(timer));
    });
}

/** Cleans up the state and writes it after each change. Returns a function that writes immediately. */
function writeChanges(store: AppStore, {storage, key, throttleMs}: PersistenceSettings): Persistor['flush'] {
    let written: unknown;
    /** The id of the user whose data is stored. */
    let owner = '';
    let running: Promise<void> | undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let delay = throttleMs;

    const isWritten = () => sameContent(written, toPersistedState(store.getState()));

    async function write() {
        if (isWritten()) {
            return;
        }
        const state = store.getState();
        written = toPersistedState(state);
        const user = getCurrentUserId(state);
        // Removing the key keeps other tabs from writing back the data of a user who has signed out.
        const removal = owner && user !== owner ? storage.removeItem(key) : undefined;
        owner = user;
        try {
            await Promise.all([removal, storage.setItem(key, toPersistedState(tryCleanUpState(state, store)))]);
            delay = throttleMs;
        } catch (error) {
            written = undefined;
            delay = RETRY_MS;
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
            }, delay);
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

/**
 * Starts to restore the stored state, and then writes a copy of the state, without old posts, to the device after each
 * change. The action `app/REHYDRATED` tells that it is restored. The files in persistence/ convert the state, and store
 * drafts and other data that the server doesn't have.
 */
export function persistStore(store: AppStore, settings: PersistenceSettings, services: Services): Persistor {
    let flush: Persistor['flush'] = async () => undefined;
    async function start() {
        const payload = readPersistedState(await readWithTimeout(settings));
        const userId = payload?.entities?.users.currentUserId ?? '';
        const startSync = await syncLocalData(store, settings.storage, services, userId);
        flush = writeChanges(store, settings);
        store.dispatch({type: 'persist/RESTORE', payload});
        startSync();
        await migrateLegacyState(store, flush);
        store.dispatch({type: 'app/REHYDRATED'});
    }
    start();
    return {flush: () => flush()};
}
