/*
 * Runs `openStorage` against a simulated IndexedDB; without that import it would choose the
 * storage in memory, which knows no versions. Two storages opened with the same id play two tabs:
 * each keeps its own record of lives and versions, while the database and the broadcast channel
 * connect them. The database outlives a single test, so each test uses an id of its own. A freshly
 * opened storage shows what was stored, not what another one remembers.
 */
import 'fake-indexeddb/auto';
import '../test/support/local_storage';
import {forceCloseDatabase} from 'fake-indexeddb';
import {expect, it, vi} from 'vitest';
import {openStorage} from './storage';

const createTexts = (entries: Record<string, string>) => new Map(Object.entries(entries));

it('changes single texts of a document, unless another tab has changed it', async () => {
    const [here, there] = [openStorage('changes'), openStorage('changes')];
    await here.replace('root', createTexts({posts: 'one', drafts: 'none', names: 'ada'}));
    await there.read('root');
    await here.change('root', new Map([...createTexts({posts: 'one, two'}), ['drafts', undefined]]));
    await here.change('root', createTexts({posts: 'one, two, three'}));
    // `there` only knows the version from its read, which is gone by now. Its `change` deletes
    // nothing, and the version that it adds meets the one of `here` in the index, so 'two' is not
    // stored.
    await expect(there.change('root', createTexts({posts: 'two'}))).rejects.toThrow();
    expect(await there.read('root')).toEqual(createTexts({posts: 'one, two, three', names: 'ada'}));

    await there.change('root', createTexts({names: 'ben'}));
    await expect(here.change('root', createTexts({posts: 'four'}))).rejects.toThrow();
    // `replace` needs no known version, as it deletes what is there. So `here` can go on although
    // it is behind, and `names` disappears.
    await here.replace('root', createTexts({posts: 'four'}));
    expect(await there.read('root')).toEqual(createTexts({posts: 'four'}));
});

it('reads and replaces documents of an earlier version of the app', async () => {
    await openStorage('old').open();
    // Without a version number this opens the database as it is. The store must exist already,
    // hence the `open` before.
    const request = indexedDB.open('corvantis-old');
    await new Promise(resolve => request.addEventListener('success', resolve));
    const transaction = request.result.transaction('entries', 'readwrite');
    // `read` takes life 2 from this single entry, and returns its text under the name "".
    transaction.objectStore('entries').put({key: 'root', life: 2, text: 'everything'}, 'root');
    await new Promise(resolve => transaction.addEventListener('complete', resolve));

    const storage = openStorage('old');
    expect(await storage.read('root')).toEqual(createTexts({'': 'everything'}));
    await storage.replace('root', createTexts({posts: 'one'}));
    await storage.change('root', createTexts({names: 'ada'}));
    expect(await openStorage('old').read('root')).toEqual(createTexts({posts: 'one', names: 'ada'}));
});

it('refuses writes of a tab after another one has removed the document', async () => {
    const restarts = vi.fn();
    const [here, there] = [openStorage('shared', restarts), openStorage('shared', restarts)];
    await here.read('root');
    await there.read('root');
    await here.replace('root', createTexts({posts: 'secret'}));
    await there.replace('root', createTexts({posts: 'secret, too'}));

    // None of these four calls waits for the one before. `remove` raises the life in `here` from 0
    // to 1 at once, so `next` already writes in life 1. `there` still writes in life 0, whose
    // place in the index the removal keeps occupied.
    const removal = here.remove('root');
    const next = here.replace('root', createTexts({posts: 'next user'}));
    const late = there.change('root', createTexts({posts: 'secret'}));
    const later = there.replace('root', createTexts({posts: 'secret'}));
    await removal;
    await next;
    await expect(late).rejects.toThrow();
    await expect(later).rejects.toThrow();

    expect(await here.read('root')).toEqual(createTexts({posts: 'next user'}));
    expect(restarts).toHaveBeenCalled();
});

it('merges the changes of several tabs until one of them removes the document', async () => {
    const restart = vi.fn();
    const [here, there] = [openStorage('merged', restart), openStorage('merged', restart)];
    // A merge from another tab is passed on only if its life equals the recorded one, and without
    // a read none is recorded.
    await Promise.all([here.read('drafts'), there.read('drafts')]);
    const onMerge = vi.fn();
    there.onMerge(onMerge);
    await here.merge('drafts', createTexts({town: 'Hi', books: 'A'}));
    await there.merge('drafts', new Map([...createTexts({town: 'Hi all'}), ['books', undefined]]));
    const replaced = createTexts({plans: 'A'});
    await here.merge('drafts', createTexts({plans: 'B'}), replaced);
    expect(await openStorage('merged', restart).read('drafts')).toEqual(createTexts({town: 'Hi all', plans: 'B'}));
    await expect.poll(() => onMerge).toHaveBeenCalledWith('drafts', createTexts({plans: 'B'}), replaced);

    await here.remove('drafts');
    // `there` is still in life 0, which has ended. `merge` answers this conflict with a restart
    // and resolves, whereas `replace` would reject.
    await there.merge('drafts', createTexts({town: 'Hi again'}));
    expect(restart).toHaveBeenCalled();
    expect(await here.read('drafts')).toEqual(new Map());
});

it('keeps changes that the database refuses, and writes them at the next start', async () => {
    const storage = openStorage('full');
    await storage.merge('drafts', createTexts({town: 'Hi'}));
    const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
        throw new DOMException('Full.', 'QuotaExceededError');
    });
    await expect(storage.merge('drafts', createTexts({town: 'Hi all'}))).rejects.toThrow('Full');
    // The database still holds 'Hi'; `read` lays the backup of the failed merge over it.
    expect(await openStorage('full').read('drafts')).toEqual(createTexts({town: 'Hi all'}));
    put.mockRestore();
    await openStorage('full').open();
    // No backup is left after `open`, so the next read must get 'Hi all' from the database itself.
    expect(Object.keys(localStorage)).toEqual([]);
    expect(await openStorage('full').read('drafts')).toEqual(createTexts({town: 'Hi all'}));
});

it('keeps the old document if the new one can’t be stored', async () => {
    const storage = openStorage('refused');
    await storage.replace('root', createTexts({posts: 'one'}));
    // This strikes after `replace` has asked for the old texts to be deleted. 'one' survives only
    // if the whole transaction is undone.
    vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementationOnce(() => {
        throw new DOMException('The value is too large.', 'DataCloneError');
    });
    await expect(storage.replace('root', createTexts({posts: 'two'}))).rejects.toThrow('too large');
    expect(await storage.read('root')).toEqual(createTexts({posts: 'one'}));
});

it('refuses changes after the browser has closed the database', async () => {
    const open = vi.spyOn(indexedDB, 'open');
    const storage = openStorage('lost');
    await storage.replace('root', createTexts({posts: 'one', names: 'ada'}));
    // The result of the request is the open connection. Closing it by force triggers `onClosed`,
    // which clears the known versions, so `change` refuses until a `replace` or `read` sets one
    // again.
    forceCloseDatabase(open.mock.results[0]?.value.result);
    await expect(storage.change('root', createTexts({posts: 'two'}))).rejects.toThrow('not known');
    await storage.replace('root', createTexts({posts: 'two'}));
    await storage.change('root', createTexts({names: 'ada'}));
    expect(await storage.read('root')).toEqual(createTexts({posts: 'two', names: 'ada'}));
});

it('repeats a write that gets no answer because the browser closes the database', async () => {
    const open = vi.spyOn(indexedDB, 'open');
    const storage = openStorage('closing');
    await storage.read('drafts');
    const database = open.mock.results.at(-1)?.value.result;
    const begin = database.transaction.bind(database);
    // Replaced on this connection only, so a repeated write on a new one runs normally.
    database.transaction = (...args: unknown[]) => {
        setTimeout(() => forceCloseDatabase(database));
        // The empty setters swallow the handlers for success and failure. The storage hears of
        // neither, and has only the closing to go by.
        return Object.defineProperties(begin(...args), {oncomplete: {set: () => {}}, onabort: {set: () => {}}});
    };
    await storage.merge('drafts', createTexts({town: 'Hi'}));
    expect(await storage.read('drafts')).toEqual(createTexts({town: 'Hi'}));
});

it('lets another tab upgrade the database, and then uses the newer one', async () => {
    const storage = openStorage('upgraded');
    const onUpgrade = vi.fn();
    storage.onUpgrade(onUpgrade);
    await storage.merge('drafts', createTexts({town: 'Hi'}));
    // A higher version asks the open connections to close, and waits until they have. If the
    // storage held on to its own, `upgrade` would never resolve.
    const newer = indexedDB.open('corvantis-upgraded', 2);
    const upgrade = new Promise(resolve => newer.addEventListener('success', resolve));
    await storage.merge('drafts', createTexts({books: 'A'}));
    await upgrade;
    expect(onUpgrade).toHaveBeenCalledTimes(1);
    await storage.merge('drafts', createTexts({plans: 'B'}));
    expect(await openStorage('upgraded').read('drafts')).toEqual(createTexts({town: 'Hi', books: 'A', plans: 'B'}));
});

it('writes the changes that arrive during a write together', async () => {
    const storage = openStorage('busy');
    await storage.read('drafts');
    const transaction = vi.spyOn(IDBDatabase.prototype, 'transaction');
    const letters = Array.from('A long sentence');
    // Starts 15 merges in one go, with 'A', 'A ', 'A l' and so on up to the whole sentence.
    await Promise.all(
        letters.map((_, index) => storage.merge('drafts', createTexts({town: letters.slice(0, index + 1).join('')}))),
    );
    // Two transactions suffice if one writes the first merge and the other the 14 that arrived
    // meanwhile.
    expect(transaction.mock.calls.length).toBeLessThan(3);
    transaction.mockRestore();
    expect(await openStorage('busy').read('drafts')).toEqual(createTexts({town: 'A long sentence'}));
});
