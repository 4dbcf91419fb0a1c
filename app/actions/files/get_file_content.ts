import {readFile, writeFile} from '@platform/file_cache';
import {download} from '@platform/http';
import {type AnyFile, getLocalPath, getMimeType, isExternal, sanitizeFileName} from '@/model/files/files';
import type {Thunk} from '@/store/store';

interface TransferOptions {
    signal: AbortSignal;
    /** Called with 0 at the start of a download, then in steps of 0.1 up to 1. Stays 0 if the file has no `size`. */
    onProgress: (share: number) => void;
}

/** Whether an error means that the transfer was cancelled. */
export const isAborted = (error: unknown): boolean => error instanceof DOMException && error.name === 'AbortError';

/**
 * Returns a file from the device, or downloads it and stores a copy. Throws if the download fails or is cancelled,
 * which a logout does as well.
 */
export const getFileContent =
    (file: AnyFile, {signal, onProgress}: TransferOptions): Thunk<Promise<File>> =>
    async (_dispatch, _getState, {client, events}) => {
        const {id = '', name = '', size = 0, uri, localPath} = file;
        const path = localPath ? undefined : getLocalPath(file);
        const toFile = (content: Blob) => new File([content], sanitizeFileName(name) || id, {type: getMimeType(file)});

        const stored = path && (await readFile(path));
        if (stored) {
            return toFile(stored);
        }

        const signedOut = new AbortController();
        const stop = AbortSignal.any([signal, signedOut.signal]);
        const stopListening = events.on('NAVIGATION_RESET', () => signedOut.abort());
        // Only requests to the server itself may carry the session token.
        const directUrl = localPath ?? (isExternal(file) ? uri : undefined);
        const options = directUrl ? {} : client.getOptions({method: 'get'});
        try {
            onProgress(0);
            const {content, headers} = await download(directUrl ?? client.getFileUrl(id), {
                ...options,
                signal: stop,
                onReceived: bytes => onProgress(size ? Math.min(1, Math.round((10 * bytes) / size) / 10) : 0),
            });
            stop.throwIfAborted();
            if (size && content.size !== size && headers.get('Content-Type')?.startsWith('text/html')) {
                throw new Error('A proxy or a network login page has answered instead of the server.');
            }
            if (path) {
                // Storing the copy can fail when the device is full. The file can be shown anyway.
                await writeFile(path, content).catch(() => undefined);
            }
            return toFile(content);
        } finally {
            stopListening();
        }
    };
