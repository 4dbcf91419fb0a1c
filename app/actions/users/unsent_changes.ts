import {getAllKeys, getItem, removeItem, setItem} from '@platform/app_storage';
import {isQueueRunning} from '@/actions/run_in_queue';
import type {Thunk} from '@/store/store';
import {parseJson} from '@/utils/json';
import type {ById} from '@/utils/records';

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

/**
 * Keeps a change, together with earlier ones of its queue that are still unsent. `replaced` has the former value of each
 * setting.
 */
export async function keepUnsent(
    userId: string,
    queue: string,
    change: object,
    replaced: ById<string | null>,
): Promise<void> {
    const key = getKey(userId, queue);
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
}

/** Call this after each request of the queue. Forgets its changes once the last one has ended. */
export const forgetUnsent =
    (userId: string, queue: string): Thunk =>
    (_dispatch, _getState, services) => {
        if (!isQueueRunning(services, queue)) {
            removeItem(getKey(userId, queue)).catch(() => undefined);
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
