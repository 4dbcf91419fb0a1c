import {onAppStateChange} from '@platform/app_state';
import {cutDown} from './cleanup';
import {captureException, LOGGER_SCRIPT_WARNING} from './crash_reporting';
import {fromDocument, isSameDocument, toDocument} from './persistence/document';
import {migrateLegacyState} from './persistence/legacy_state';
import type {KeyValueStorageAdapter} from './persistence/storage_adapter';
import {getCurrentUserId} from './selectors/current';
import type {GlobalState} from './state';
import type {AppStore, Persistor} from './store';

export interface PersistenceSettings {
    storage: KeyValueStorageAdapter;
    key: string;
    /** Milliseconds from a change to its writing. */
    throttle: number;
    /** Milliseconds after which the app starts without what is stored. */
    timeout: number;
}

/** A tree that cannot be cleaned up is better whole than lost. */
export function tryCleanUp<T>(
    cleanUp: (tree: GlobalState) => T,
    tree: GlobalState,
    store: Pick<AppStore, 'getState'>,
): T | GlobalState {
    try {
        return cleanUp(tree);
    } catch (error) {
        captureException(error, LOGGER_SCRIPT_WARNING, store);
        return tree;
    }
}

const delay = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds));

/** Nothing, when the storage fails or takes too long: the app starts all the same. */
function read({storage, key, timeout}: PersistenceSettings): Promise<unknown> {
    return new Promise(resolve => {
        const timer = setTimeout(resolve, timeout);
        storage
            .getItem(key)
            .then(resolve, () => resolve(undefined))
            .finally(() => clearTimeout(timer));
    });
}

/** Writes after each change what the next start would keep of the tree: nothing else would ever be read again. */
function startWriting(store: AppStore, {storage, key, throttle}: PersistenceSettings): Persistor['flush'] {
    let written: GlobalState | undefined;
    let writing: Promise<void> | undefined;
    let isDueAgain = false;
    let owner = '';
    let waiting = false;

    const isWritten = (state: GlobalState) => written !== undefined && isSameDocument(written, state);

    async function write() {
        const state = store.getState();
        if (isWritten(state)) {
            return;
        }
        written = state;
        const user = getCurrentUserId(state);
        // Once a user has left, no other tab may write back what it still holds of them.
        const removal = owner && user !== owner ? storage.removeItem(key) : undefined;
        owner = user;
        try {
            await Promise.all([removal, storage.setItem(key, toDocument(tryCleanUp(cutDown, state, store)))]);
        } catch (error) {
            written = undefined;
            captureException(error, LOGGER_SCRIPT_WARNING, store);
        }
    }

    async function writeAll() {
        try {
            do {
                isDueAgain = false;
                await write();
            } while (isDueAgain);
        } finally {
            writing = undefined;
        }
    }

    /** One write at a time, each of the tree as it stands then. */
    async function flush() {
        isDueAgain = true;
        writing ??= writeAll();
        await writing;
    }

    async function onChange() {
        const state = store.getState();
        const user = getCurrentUserId(state);
        owner ||= user;
        if (user !== owner) {
            flush();
        }
        if (!waiting && !isWritten(state)) {
            waiting = true;
            await delay(throttle);
            waiting = false;
            flush();
        }
    }

    store.subscribe(onChange);
    onAppStateChange(state => {
        if (state === 'background') {
            // The page may be gone before a write that is under way has ended.
            write();
        }
    });
    return flush;
}

/** Restores the tree, and from then on keeps it on the device. */
export function persist(store: AppStore, settings: PersistenceSettings): Persistor {
    let flush: Persistor['flush'] = async () => undefined;
    async function start() {
        const payload = fromDocument(await read(settings));
        flush = startWriting(store, settings);
        store.dispatch({type: 'persist/RESTORE', payload});
        await migrateLegacyState(store, flush);
        store.dispatch({type: 'app/REHYDRATED'});
    }
    start();
    return {flush: () => flush()};
}
