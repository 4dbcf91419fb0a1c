import type {DocumentStorage, TextChanges, Texts} from '@platform/storage';
import type {Services} from '@/services';
import {sameFields} from '@/utils/records';
import {batchActions} from '../actions';
import {getCurrentUserId} from '../selectors/current';
import type {AppStore} from '../store';
import {createLocalDataActions, getLocalDataInputs, joinDrafts, serializeLocalData} from './local_data';
import type {KeyValueStorageAdapter} from './storage_adapter';

const NO_TEXTS: Texts = new Map();

const getKey = (userId: string) => `user ${userId}`;

/** Returns the texts that have changed, and those that they replace. */
function findChanges(before: Texts, after: Texts): {changes: TextChanges; replaced: TextChanges} {
    const names = [...new Set([...before.keys(), ...after.keys()])];
    const changed = names.filter(name => before.get(name) !== after.get(name));
    const pick = (from: Texts): TextChanges => new Map(changed.map(name => [name, from.get(name)]));
    return {changes: pick(after), replaced: pick(before)};
}

/** Returns a function that writes a user's changes to the device. It tells the user when that fails for the first time. */
function createWriter(documents: DocumentStorage, tell: Services['tell']) {
    let hasFailed = false;
    return async (userId: string, changes: TextChanges, replaced: TextChanges): Promise<void> => {
        try {
            await documents.merge(getKey(userId), changes, replaced);
        } catch {
            if (!hasFailed) {
                hasFailed = true;
                tell('mobile.storage_error.description');
            }
        }
    };
}

/**
 * Loads the local data of the stored user, such as drafts and unsent posts. The returned function puts it into the
 * store, and then keeps it in sync between the store, the device and other tabs.
 *
 * Each entry is written separately and immediately, so that tabs don't overwrite each other's drafts. Each user has
 * their own data. It is deleted when the user signs out, but not when the session expires.
 */
export async function syncLocalData(
    store: AppStore,
    {documents}: KeyValueStorageAdapter,
    {events, tell}: Services,
    storedUserId: string,
): Promise<() => void> {
    if (!documents) {
        return () => {};
    }
    const load = async (id: string) => (id ? documents.read(getKey(id)).catch(() => NO_TEXTS) : NO_TEXTS);

    let userId = storedUserId;
    let loading = load(userId);
    /** Whether the store has the user's data. */
    let isLoaded = false;
    /** The data on the device, as last read or written by this tab. */
    let written = NO_TEXTS;
    let writtenInputs: unknown[] = [];
    /** The text that this tab's last change of an entry has replaced, by name. */
    const overwritten: TextChanges = new Map();
    const write = createWriter(documents, tell);

    function save(): void {
        const state = store.getState();
        const inputs = getLocalDataInputs(state);
        if (!isLoaded || getCurrentUserId(state) !== userId || sameFields(inputs, writtenInputs)) {
            return;
        }
        const texts = serializeLocalData(state);
        const {changes, replaced} = findChanges(written, texts);
        for (const [name, text] of replaced) {
            overwritten.set(name, text);
        }
        written = texts;
        writtenInputs = inputs;
        if (changes.size) {
            write(userId, changes, replaced);
        }
    }

    /** Stores changes without writing them back to the device. */
    function receive(changes: TextChanges, isLive: boolean): void {
        isLoaded = false;
        store.dispatch(batchActions(createLocalDataActions(store.getState(), changes, isLive)));
        isLoaded = true;
    }

    function start(texts: Texts): void {
        if (userId && getCurrentUserId(store.getState()) === userId) {
            // The user may have written something before the texts were loaded.
            const own = serializeLocalData(store.getState());
            const joined = joinDrafts({own, ownBefore: NO_TEXTS, theirs: texts, theirsBefore: NO_TEXTS});
            receive(new Map([...texts, ...joined]), false);
            written = texts;
            writtenInputs = [];
            save();
        }
    }

    /** Saves changes of the store. After a sign-in, first loads the data of the new user. */
    async function onChange(): Promise<void> {
        const id = getCurrentUserId(store.getState());
        if (id === userId) {
            save();
            return;
        }
        userId = id;
        isLoaded = false;
        loading = load(id);
        const texts = await loading;
        if (id === userId) {
            start(texts);
        }
    }

    /** Joins the changes of another tab with those of this one. */
    function joinMerge(key: string, changes: TextChanges, replaced: TextChanges = written): void {
        if (isLoaded && key === getKey(userId)) {
            save();
            const joined = joinDrafts({own: written, ownBefore: overwritten, theirs: changes, theirsBefore: replaced});
            receive(new Map([...changes, ...joined]), true);
            written = serializeLocalData(store.getState());
            if (joined.size) {
                write(userId, joined, changes);
            }
        }
    }

    async function removeAfterSignOut(): Promise<void> {
        if (userId) {
            isLoaded = false;
            const key = getKey(userId);
            await loading;
            await documents?.remove(key);
        }
    }

    const storedTexts = await loading;
    return () => {
        start(storedTexts);
        store.subscribe(onChange);
        // Restoring the state may have signed the user out.
        onChange();
        documents.onMerge(joinMerge);
        events.on('NAVIGATION_RESET', reason => reason === undefined && removeAfterSignOut());
    };
}
