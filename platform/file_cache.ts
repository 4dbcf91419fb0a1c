/*
 * Files that the app keeps at hand, each under a path, and the pictures that the service worker keeps beside them.
 * Signing out deletes them all.
 */

const NAME = 'corvantis-files';

/** Files that last as long as the page, as browsers give no cache to pages without a secure address. */
const memory = new Map<string, Blob>();

const openCache = async (): Promise<Cache | undefined> => globalThis.caches?.open(NAME);

/** Entries are addresses, in which "#" and "?" would end a file's name. */
const addressOf = (path: string): string =>
    path
        .split('/')
        .map(name => encodeURIComponent(name.toWellFormed()))
        .join('/');

export async function readFile(path: string): Promise<Blob | undefined> {
    const stored = await (await openCache())?.match(addressOf(path));
    return stored ? stored.blob() : memory.get(path);
}

export async function writeFile(path: string, file: Blob): Promise<void> {
    const cache = await openCache();
    if (cache) {
        await cache.put(addressOf(path), new Response(file, {headers: {'Content-Length': String(file.size)}}));
    } else {
        memory.set(path, file);
    }
}

/** Keeps a file that the user has chosen. Where there is no room for a copy, it is read where it lies while the page lasts. */
export const keepFile = (path: string, file: Blob): Promise<unknown> =>
    writeFile(path, file).catch(() => memory.set(path, file));

export async function deleteFile(path: string): Promise<void> {
    memory.delete(path);
    await (await openCache())?.delete(addressOf(path));
}

/** In bytes. */
export async function getFileCacheSize(): Promise<number> {
    const stored = (await (await openCache())?.matchAll()) ?? [];
    const sizes = [
        ...stored.map(file => Number(file.headers.get('Content-Length'))),
        ...[...memory.values()].map(file => file.size),
    ];
    return sizes.reduce((sum, size) => sum + size, 0);
}

/** Never fails: whoever signs out is signed out, whatever the browser says. */
export async function deleteFileCache(): Promise<true> {
    memory.clear();
    await globalThis.caches?.delete(NAME).catch(() => false);
    return true;
}
