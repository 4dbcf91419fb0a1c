import 'fake-indexeddb/auto';
import {expect, it, vi} from 'vitest';
import {deleteFileCache, getDraftFilePath, getFileCacheSize, readFile, writeFile} from './file_cache';

it('measures only the files that the user can delete', async () => {
    const draftFile = getDraftFilePath('ada', 'plan');
    await writeFile(draftFile, new Blob(['a plan']));
    await writeFile('/files/map', new Blob(['map']));
    expect(await getFileCacheSize()).toBe(3);
    await deleteFileCache();
    expect(await getFileCacheSize()).toBe(0);
    expect(await (await readFile(draftFile))?.text()).toBe('a plan');
});

it('measures pictures that the server has sent without their length', async () => {
    vi.stubGlobal('caches', {open: async () => ({matchAll: async () => [new Response('picture')]})});
    expect(await getFileCacheSize()).toBe(7);
    vi.unstubAllGlobals();
});
