import {getAllKeys, getItem, removeItem, setItem} from '@platform/app_storage';
import {isQueueRunning} from '@/actions/run_in_queue';
import {perServices} from '@/services';
import type {Thunk} from '@/store/store';
import {parseJson} from '@/utils/json';
import {type ById, drop} from '@/utils/records';

/*
 * Changes of settings that the device keeps until their request has ended, because the browser may close the app before.
 * The next start sends them, except for settings that another device has changed since.
 */

interface FormerValues {
    /**
     * By setting, the values that the server has until the request arrives: from before the change, and from before earlier
     * ones that were unsent. Null if it was not set.
     */
    former: ById<Array<string | null>>;
}

const getKey = (userId: string, queue = ''): string => `unsent by ${userId}: ${queue}`;

/** The names of the settings that were changed since the start, by storage key. Earlier changes may still be unsent. */
const changedNamesOf = perServices('changed settings', () => new Map<string, string[]>());

/**
 * Keeps a change, together with earlier ones of its queue that are still unsent. `replaced` has the former value of each
 * setting.
 */
export const keepUnsent =
    (userId: string, queue: string, change: object, replaced: ById<string | null>): Thunk<Promise<void>> =>
    async (_dispatch, _getState, services) => {
        const key = getKey(userId, queue);
        const names = changedNamesOf(services);
        names.set(key, [...(names.get(key) ?? []), ...Object.keys(change), ...Object.keys(replaced)]);
        try {
            const earlier = parseJson<FormerValues>((await getItem(key)) ?? '');
            const former = {...earlier?.former};
            for (const [name, value] of Object.entries(replaced)) {
                former[name] = [...(former[name] ?? []), value];
            }
            await setItem(key, JSON.stringify({...earlier, ...change, former}));
        } catch {
            // The storage is full or blocked. The change is only lost if the browser closes the app now.
        }
    };

/** Call this after each request of the queue. Forgets its changes since the start once the last one has ended. */
export const forgetUnsent =
    (userId: string, queue: string): Thunk<Promise<void>> =>
    async (_dispatch, _getState, services) => {
        const key = getKey(userId, queue);
        const names = changedNamesOf(services).get(key);
        if (!names || isQueueRunning(services, queue)) {
            return;
        }
        changedNamesOf(services).delete(key);
        try {
            const {former = {}, ...changes} = parseJson<FormerValues>((await getItem(key)) ?? '') ?? {};
            const others = drop(changes, ...names);
            await (Object.keys(others).length
                ? setItem(key, JSON.stringify({...others, former: drop(former, ...names)}))
                : removeItem(key));
        } catch {
            // The storage is blocked, so it has no changes.
        }
    };

/** Yields and forgets the changes that were unsent when the app was closed, of all queues whose names begin like this. */
export const takeUnsent = <Change>(userId: string, queues: string): Thunk<AsyncIterable<Change & FormerValues>> =>
    async function* (_dispatch, _getState, services) {
        const prefix = getKey(userId);
        for (const key of await getAllKeys().catch(() => [])) {
            if (key.startsWith(prefix + queues) && !isQueueRunning(services, key.slice(prefix.length))) {
                const unsent = parseJson<Change & FormerValues>((await getItem(key)) ?? '');
                await removeItem(key);
                if (unsent) {
                    yield unsent;
                }
            }
        }
    };
