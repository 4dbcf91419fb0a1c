import {onAppStateChange} from './app_state';
import {type Change, combine} from './storage_entries';
import type {Outcome} from './storage_worker';

type Write = (change: Change) => Promise<void>;

/** A change that the worker has been asked for. */
interface Task {
    change: Change;
    resolve: (written?: Promise<void>) => void;
    reject: (error: Error) => void;
}

/**
 * Leaves changes to a worker. The page writes them itself until the worker is ready, and when the page may be closed, for
 * that ends the worker as well. `finish` has a document written without a further change.
 */
export function createWriter(name: string, writeHere: Write, finish: (key: string) => void): Write {
    const tasks = new Map<string, Task>();
    let worker: Worker | undefined;
    let isReady = false;
    let isLeaving = false;

    function takeAnswer({version = '', error}: Outcome): void {
        const task = tasks.get(version);
        tasks.delete(version);
        if (error) {
            task?.reject(new Error(error));
        } else {
            task?.resolve();
        }
    }

    /** As one change with all that the worker may not come to: a browser drops what waits for its turn in a closed page. */
    function writeAll(change: Change): Promise<void> {
        const left = [...tasks.values()].filter(task => task.change.key === change.key);
        const written = writeHere([...left.map(task => task.change), change].reduce(combine));
        for (const task of left) {
            tasks.delete(task.change.version);
            task.resolve(written);
        }
        return written;
    }

    const finishAll = () => new Set(Array.from(tasks.values(), ({change}) => change.key)).forEach(finish);

    function start(): Worker {
        const started = new Worker(new URL('./storage_worker.ts', import.meta.url), {type: 'module', name});
        started.onmessage = ({data}: MessageEvent<Outcome>) => {
            isReady = true;
            takeAnswer(data);
        };
        started.onerror = () => {
            isReady = false;
            finishAll();
        };
        // Whoever writes something last has heard before, for it was there when the worker started.
        onAppStateChange(state => state === 'background' && finishAll());
        return started;
    }

    onAppStateChange(
        state => {
            isLeaving = state === 'background';
        },
        {first: true},
    );

    return change => {
        worker ??= globalThis.Worker && start();
        if (!isReady || isLeaving) {
            return writeAll(change);
        }
        return new Promise((resolve, reject) => {
            tasks.set(change.version, {change, resolve, reject});
            worker?.postMessage(change);
        });
    };
}
