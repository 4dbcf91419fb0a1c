import {findFile, writeFile} from '@platform/file_cache';
import {download} from '@platform/http';
import {DeviceTypes} from '@/model/device';
import {sanitizeFileName} from '@/model/files/files';
import type {Services} from '@/services';
import type {Thunk} from '@/store/store';
import {hashCode} from '@/utils/hash_code';
import {getExtensionFromContentDisposition, getExtensionFromMime} from '@/utils/mime_types';

const TIMEOUT_MS = 10_000;

/** The path of a file on the device, or null if the download has failed. */
type CachedPath = string | null;

/** The running downloads by URL. */
const downloads = new Map<string, Promise<CachedPath>>();

let siteUrl = '';

async function getCacheFile(fileName: string, url: string): Promise<{exists: boolean; path: string}> {
    const name =
        fileName ||
        (url
            .replace(/[?#].*/s, '')
            .split('/')
            .at(-1) ??
            '');
    const extension = name.includes('.') ? name.slice(name.lastIndexOf('.')) : '.png';
    const stem = `${DeviceTypes.IMAGES_PATH}/${Math.abs(hashCode(url))}`;
    // The copy has the extension that the server gave, which can differ from that of the name.
    const stored = await findFile(`${stem}.`);
    return {exists: stored !== undefined, path: stored ?? stem + sanitizeFileName(extension)};
}

/** Downloads a file unless the device has a copy. Returns the path of the copy. */
async function storeFile({client, events}: Services, fileName: string, url: string): Promise<string> {
    const {exists, path} = await getCacheFile(fileName, url);
    if (exists) {
        return path;
    }
    const signedOut = new AbortController();
    const stopListening = events.on('NAVIGATION_RESET', () => signedOut.abort());
    // Only requests to the user's own server may carry the session token.
    const isOwnServer = [client.getUrl(), siteUrl].some(server => url.startsWith(`${server}/`));
    const options = isOwnServer ? client.getOptions({method: 'get'}) : {};
    try {
        const {content, headers} = await download(url, {...options, signal: signedOut.signal, timeout: TIMEOUT_MS});
        const type = headers.get('Content-Type');
        if (/^text\/|json/.test(type ?? '')) {
            throw new Error('The server has sent a message instead of a file.');
        }
        const disposition = headers.get('Content-Disposition');
        const extension = getExtensionFromContentDisposition(disposition) ?? getExtensionFromMime(type) ?? 'png';
        const finalPath = path.replace(/\.[^.]*$/, `.${extension}`);
        await writeFile(finalPath, content);
        return finalPath;
    } finally {
        stopListening();
    }
}

/** Downloads files from the web, and keeps copies of them on the device. */
export const ImageCache = {
    /**
     * Returns the path of the copy, and passes it to the listener. Downloads the file first if the device has no copy.
     * The path is null if that fails.
     */
    cache:
        (fileName: string, url: string, listener?: (path: CachedPath) => void): Thunk<Promise<CachedPath>> =>
        async (_dispatch, _getState, services) => {
            const key = new URL(url).href;
            let running = downloads.get(key);
            if (!running) {
                running = storeFile(services, fileName, key)
                    .catch(() => null)
                    .finally(() => downloads.delete(key));
                downloads.set(key, running);
            }
            const path = await running;
            listener?.(path);
            return path;
        },
    /** Returns whether the device has a copy of the file at a URL, and the path for it. Downloads nothing. */
    getCacheFile,
    isDownloading: (url: string): boolean => downloads.has(new URL(url).href),
    getSiteUrl: (): string => siteUrl,
    /** Sets another URL of the user's server. Requests to it carry the session token, too. */
    setSiteUrl: (url: string): void => {
        siteUrl = url;
    },
};
