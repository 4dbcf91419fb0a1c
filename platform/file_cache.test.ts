/*
 * Tests the file cache against an IndexedDB in memory, which holds the files of drafts. Other
 * files stay in the module's own map unless a test stubs `caches`. That state is shared by the
 * tests, so each one uses its own paths or cleans up.
 */
import 'fake-indexeddb/auto';
import {expect, it, vi} from 'vitest';
import {deleteFileCache, getDraftFilePath, getFileCacheSize, keepFile, readFile, writeFile} from './file_cache';

it('measures only the files that the user can delete', async () => {
    const draftFile = getDraftFilePath('ada', 'plan');
    await writeFile(draftFile, new Blob(['a plan']));
    await writeFile('/files/map', new Blob(['map']));
    // Only the 3 bytes of "map" count; the 6 of the draft's file don't.
    expect(await getFileCacheSize()).toBe(3);
    await deleteFileCache();
    expect(await getFileCacheSize()).toBe(0);
    expect(await (await readFile(draftFile))?.text()).toBe('a plan');
});

it('measures pictures that the server has sent without their length', async () => {
    // A `Response` made from a string has no Content-Length, so `getSize` has to read the body:
    // "picture" has 7 bytes. Nothing is added from memory, because the test before has emptied it.
    vi.stubGlobal('caches', {open: async () => ({matchAll: async () => [new Response('picture')]})});
    expect(await getFileCacheSize()).toBe(7);
    vi.unstubAllGlobals();
});

it('keeps the files of drafts also where the browser can’t store blobs', async () => {
    const {put} = IDBObjectStore.prototype;
    const refuseBlobs = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (
        this: IDBObjectStore,
        ...entry
    ) {
        // Refuses only a bare blob. The second attempt of `writeDraftFile` stores an object with
        // the type and an `ArrayBuffer`, which passes.
        if (entry[0] instanceof Blob) {
            throw new DOMException('Error preparing Blob/File data', 'UnknownError');
        }
        return put.apply(this, entry);
    });
    const path = getDraftFilePath('ada', 'logo');
    await writeFile(path, new Blob(['<svg/>'], {type: 'image/svg+xml'}));
    refuseBlobs.mockRestore();
    const stored = await readFile(path);
    expect([await stored?.text(), stored?.type]).toEqual(['<svg/>', 'image/svg+xml']);
});

it('reads no file into memory when the device is full', async () => {
    const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
        throw new DOMException('Full.', 'QuotaExceededError');
    });
    const photo = new Blob(['photo']);
    const read = vi.spyOn(photo, 'arrayBuffer');
    const path = getDraftFilePath('ada', 'photo');
    await keepFile(path, photo);
    put.mockRestore();
    expect(read).not.toHaveBeenCalled();
    // `toBe` proves that this is the chosen file itself, which `keepFile` has put in memory, and
    // not a copy.
    expect(await readFile(path)).toBe(photo);
});
