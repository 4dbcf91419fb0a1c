/// <reference lib="webworker" />

/* Writes what changes on the device, beside the page, which has its hands free meanwhile. It is named after the database. */

import {type Change, change, connect} from './storage_entries';

/** Of a change with this version, or of the worker itself: it can take changes. */
export interface Outcome {
    version?: string;
    error?: string;
}

const worker = globalThis as unknown as DedicatedWorkerGlobalScope;
const {entries, write} = connect(worker.name);
const tell = (outcome: Outcome) => worker.postMessage(outcome);

worker.onmessage = async ({data}: MessageEvent<Change>) => {
    const {version} = data;
    try {
        await write(store => change(store, data));
        tell({version});
    } catch (error) {
        // Not every browser can send an error.
        tell({version, error: String(error)});
    }
};

entries('readonly').then(() => tell({}));
