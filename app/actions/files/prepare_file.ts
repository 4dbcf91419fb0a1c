import {readFile, writeFile} from '@platform/file_cache';
import {download} from '@platform/http';
import {type AnyFile, getLocalPath, isOutside, toFileName, typeOf} from '@/model/files/files';
import type {Thunk} from '@/store/store';

export interface Transfer {
    signal: AbortSignal;
    /** From 0 to 1, in tenths. Told as soon as the file has to be fetched. */
    onProgress: (share: number) => void;
}

/** Whether a transfer ended because nobody wants the file any more. */
export const wasStopped = (error: unknown): boolean => error instanceof DOMException && error.name === 'AbortError';

/**
 * A file as this device has it: kept from an earlier time, or fetched now and kept. Fails when it can't be had whole, and
 * when the user signs out meanwhile.
 */
export const prepareFile =
    (file: AnyFile, {signal, onProgress}: Transfer): Thunk<Promise<File>> =>
    async (_dispatch, _getState, {client, events}) => {
        const {id = '', name = '', size = 0, uri, localPath} = file;
        const path = localPath ? undefined : getLocalPath(file);
        const toFile = (content: Blob) => new File([content], toFileName(name) || id, {type: typeOf(file)});

        const kept = path && (await readFile(path));
        if (kept) {
            return toFile(kept);
        }

        const signedOut = new AbortController();
        const stop = AbortSignal.any([signal, signedOut.signal]);
        const forget = events.on('NAVIGATION_RESET', () => signedOut.abort());
        // Only the server itself may learn who asks.
        const elsewhere = localPath ?? (isOutside(file) ? uri : undefined);
        const options = elsewhere ? {} : client.getOptions({method: 'get'});
        try {
            onProgress(0);
            const content = await download(elsewhere ?? client.getFileUrl(id), {
                ...options,
                signal: stop,
                onReceived: bytes => onProgress(size ? Math.min(1, Math.round((10 * bytes) / size) / 10) : 0),
            });
            stop.throwIfAborted();
            if (path) {
                // A device without room for a copy can show the file all the same.
                await writeFile(path, content).catch(() => undefined);
            }
            return toFile(content);
        } finally {
            forget();
        }
    };
