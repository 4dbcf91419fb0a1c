/*
 * Files that the app keeps at hand, each under a path, and the pictures that the service worker keeps beside them.
 * Signing out deletes them all.
 */

const NAME = 'corvantis-files';

/** The files of pages opened without https, which have no cache. They are lost when the page is closed. */
const filesInMemory = new Map<string, Blob>();

const openCache = async (): Promise<Cache | undefined> => globalThis.caches?.open(NAME);

/** Converts a path to a URL, where "#" and "?" have to be encoded. */
const pathToUrl = (path: string): string =>
    path
        .split('/')
        .map(name => encodeURIComponent(name.toWellFormed()))
        .join('/');

export async function readFile(path: string): Promise<Blob | undefined> {
    const stored = await (await openCache())?.match(pathToUrl(path));
    return stored ? stored.blob() : filesInMemory.get(path);
}

export async function writeFile(path: string, file: Blob): Promise<void> {
    const cache = await openCache();
    if (cache) {
        await cache.put(pathToUrl(path), new Response(file, {headers: {'Content-Length': String(file.size)}}));
    } else {
        filesInMemory.set(path, file);
    }
}

/** Stores a file that the user has chosen. Without space for a copy, refers to the original until the page is closed. */
export const keepFile = (path: string, file: Blob): Promise<unknown> =>
    writeFile(path, file).catch(() => filesInMemory.set(path, file));

export async function deleteFile(path: string): Promise<void> {
    filesInMemory.delete(path);
    await (await openCache())?.delete(pathToUrl(path));
}

/** Returns the size of all cached files in bytes. */
export async function getFileCacheSize(): Promise<number> {
    const stored = (await (await openCache())?.matchAll()) ?? [];
    const sizes = [
        ...stored.map(file => Number(file.headers.get('Content-Length'))),
        ...[...filesInMemory.values()].map(file => file.size),
    ];
    return sizes.reduce((sum, size) => sum + size, 0);
}

/** Deletes all cached files. Ignores errors of the browser, because they must not keep the user from signing out. */
export async function deleteFileCache(): Promise<true> {
    filesInMemory.clear();
    await globalThis.caches?.delete(NAME).catch(() => false);
    return true;
}
