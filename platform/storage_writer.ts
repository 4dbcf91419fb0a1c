import {onAppStateChange} from './app_state';
import type {Change} from './storage_entries';
import type {Outcome} from './storage_worker';

type Write = (change: Change) => Promise<void>;

interface Task {
    change: Change;
    settle: (outcome: Outcome) => void;
    /** The page's own attempt. */
    here?: Promise<void>;
}

/**
 * Leaves changes to a worker. The page writes them itself as long as the worker is not ready, and when the page may be
 * closed, for that ends the worker as well: whatever it had not come to is then asked for by both, and done once.
 */
export function createWriter(name: string, writeHere: Write): Write {
    const tasks = new Map<string, Task>();
    let worker: Worker | undefined;
    let isReady = false;
    let isLeaving = false;

    onAppStateChange(
        state => {
            isLeaving = state === 'background';
            for (const task of isLeaving ? tasks.values() : []) {
                task.here ??= writeHere(task.change);
                task.here.catch(() => {});
            }
        },
        {first: true},
    );

    function start(): Worker {
        const started = new Worker(new URL('./storage_worker.ts', import.meta.url), {type: 'module', name});
        started.onmessage = ({data}: MessageEvent<Outcome>) => {
            isReady = true;
            tasks.get(data.version ?? '')?.settle(data);
        };
        started.onerror = error => {
            isReady = false;
            for (const {settle} of tasks.values()) {
                settle({error});
            }
        };
        return started;
    }

    return async change => {
        worker ??= globalThis.Worker && start();
        if (!isReady || isLeaving) {
            return writeHere(change);
        }
        const {version} = change;
        const {error} = await new Promise<Outcome>(settle => {
            tasks.set(version, {change, settle});
            worker?.postMessage(change);
        });
        const here = tasks.get(version)?.here;
        tasks.delete(version);
        if (error) {
            await (here ?? Promise.reject(error));
        }
    };
}
