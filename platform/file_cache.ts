import {createStore, del, delMany, get, keys, set} from 'idb-keyval';

/*
 * Files that the app keeps at hand, each under a path, and the pictures that the service worker keeps beside them. The
 * end of a session deletes them all, except for the files of drafts, which are under a folder for each user.
 */

const SESSION_CACHE = 'corvantis-files';
/** The service worker serves the files of this folder. */
const SERVED_FOLDER = '/assets/opened/';
const DRAFTS_FOLDER = '/drafts/';
/** Unlike the cache, this storage also exists on pages opened without https. */
const draftFiles = createStore('corvantis-draft-files', 'files');

/** Replaces a `Blob` where the browser can't store one, as in Safari's private windows. */
interface StoredContent {
    type: string;
    content: ArrayBuffer;
}

async function readDraftFile(path: string): Promise<Blob | undefined> {
    const stored = await get<Blob | StoredContent>(path, draftFiles);
    return stored && 'content' in stored ? new Blob([stored.content], {type: stored.type}) : stored;
}

const writeDraftFile = (path: string, file: Blob): Promise<void> =>
    set(path, file, draftFiles).catch(async (error: DOMException) => {
        if (error.name === 'QuotaExceededError') {
            // A copy from memory would not fit, either.
            throw error;
        }
        const stored: StoredContent = {type: file.type, content: await file.arrayBuffer()};
        await set(path, stored, draftFiles);
    });

const isDraftFile = (path: string): boolean => path.startsWith(DRAFTS_FOLDER);

/**
 * Files that could not be stored, and those of pages opened without https, which have no cache. They are lost when the
 * page is closed.
 */
const filesInMemory = new Map<string, Blob>();

function deleteFromMemory(test: (path: string) => boolean): void {
    for (const path of [...filesInMemory.keys()].filter(test)) {
        filesInMemory.delete(path);
    }
}

const openCache = async (): Promise<Cache | undefined> => globalThis.caches?.open(SESSION_CACHE);

/** Converts a path to a URL, where "#" and "?" have to be encoded. */
const pathToUrl = (path: string): string =>
    path
        .split('/')
        .map(name => encodeURIComponent(name.toWellFormed()))
        .join('/');

export async function readFile(path: string): Promise<Blob | undefined> {
    const inMemory = filesInMemory.get(path);
    if (inMemory || isDraftFile(path)) {
        return inMemory ?? readDraftFile(path);
    }
    return (await (await openCache())?.match(pathToUrl(path)))?.blob();
}

/** Returns the path of the first file whose path starts with the given text. Doesn't search the files of drafts. */
export async function findFile(start: string): Promise<string | undefined> {
    const stored = (await (await openCache())?.keys()) ?? [];
    const found = stored.map(({url}) => new URL(url).pathname).find(path => path.startsWith(pathToUrl(start)));
    return found ? decodeURIComponent(found) : [...filesInMemory.keys()].find(path => path.startsWith(start));
}

/** Stores a file, and replaces an earlier one with the same path. Throws if the browser has no space for it. */
export async function writeFile(path: string, file: Blob): Promise<void> {
    if (isDraftFile(path)) {
        return writeDraftFile(path, file);
    }
    const cache = await openCache();
    if (cache) {
        // Without "nosniff", a browser could take a served text for a script.
        const headers = {'Content-Length': String(file.size), 'X-Content-Type-Options': 'nosniff'};
        await cache.put(pathToUrl(path), new Response(file, {headers}));
    } else {
        filesInMemory.set(path, file);
    }
}

/**
 * Stores a file that the user has chosen. Without space for a copy, refers to the original until the page is closed.
 */
export async function keepFile(path: string, file: Blob): Promise<void> {
    filesInMemory.delete(path);
    await writeFile(path, file).catch(() => filesInMemory.set(path, file));
}

export async function deleteFile(path: string): Promise<void> {
    filesInMemory.delete(path);
    await (isDraftFile(path) ? del(path, draftFiles) : (await openCache())?.delete(pathToUrl(path)));
}

/**
 * Stores a copy of a server's file until the next start, and returns a URL for it that ends with its name. The file's type
 * must not allow scripts, which could use the session.
 */
export async function serveFile(file: File, id: string): Promise<string> {
    const path = `${SERVED_FOLDER}${id}/${file.name}`;
    await writeFile(path, file);
    return pathToUrl(path);
}

/** Deletes the copies from before this start. If their windows are reloaded, the browser gets the files from the server. */
export async function deleteServedFiles(): Promise<void> {
    const cache = await openCache();
    const served = ((await cache?.keys()) ?? []).filter(({url}) => url.includes(SERVED_FOLDER));
    await Promise.all(served.map(request => cache?.delete(request)));
}

/** Returns the path of a draft's file, which survives a reload of the page and the end of a session. */
export const getDraftFilePath = (userId: string, clientId: string): string => `${DRAFTS_FOLDER}${userId}/${clientId}`;

export async function deleteDraftFiles(userId: string): Promise<void> {
    const isOfUser = (path: string) => path.startsWith(getDraftFilePath(userId, ''));
    deleteFromMemory(isOfUser);
    await delMany((await keys<string>(draftFiles)).filter(isOfUser), draftFiles);
}

/** Servers may send pictures without their length. */
const getSize = async (file: Response): Promise<number> =>
    Number(file.headers.get('Content-Length')) || (await file.blob()).size;

/** Returns the size in bytes of the files that `deleteFileCache` deletes. */
export async function getFileCacheSize(): Promise<number> {
    const stored = (await (await openCache())?.matchAll()) ?? [];
    const sizes = [
        ...(await Promise.all(stored.map(getSize))),
        ...[...filesInMemory].map(([path, file]) => (isDraftFile(path) ? 0 : file.size)),
    ];
    return sizes.reduce((sum, size) => sum + size, 0);
}

/**
 * Deletes all cached files and pictures, except for the files of drafts. Ignores errors of the browser, because they
 * must not keep the user from signing out.
 */
export async function deleteFileCache(): Promise<true> {
    deleteFromMemory(path => !isDraftFile(path));
    await globalThis.caches?.delete(SESSION_CACHE).catch(() => false);
    return true;
}
