import 'fake-indexeddb/auto';
import {forceCloseDatabase} from 'fake-indexeddb';
import {expect, it, vi} from 'vitest';
import {openStorage} from './storage';

const texts = (entries: Record<string, string>) => new Map(Object.entries(entries));

it('changes single texts of a document, unless another tab has written since', async () => {
    const [here, there] = [openStorage('changes'), openStorage('changes')];
    await here.replace('root', texts({posts: 'one', drafts: 'none', names: 'ada'}));
    await there.read('root');
    await here.change('root', texts({posts: 'one, two'}), ['drafts']);
    await here.change('root', texts({posts: 'one, two, three'}), []);
    await expect(there.change('root', texts({posts: 'two'}), [])).rejects.toThrow();
    expect(await there.read('root')).toEqual(texts({posts: 'one, two, three', names: 'ada'}));

    await there.change('root', texts({names: 'ben'}), []);
    await expect(here.change('root', texts({posts: 'four'}), [])).rejects.toThrow();
    await here.replace('root', texts({posts: 'four'}));
    expect(await there.read('root')).toEqual(texts({posts: 'four'}));
});

it('reads and replaces what an earlier version of the app kept', async () => {
    await openStorage('old').open();
    const request = indexedDB.open('corvantis-old');
    await new Promise(resolve => request.addEventListener('success', resolve));
    const transaction = request.result.transaction('entries', 'readwrite');
    transaction.objectStore('entries').put({key: 'root', life: 2, text: 'everything'}, 'root');
    await new Promise(resolve => transaction.addEventListener('complete', resolve));

    const storage = openStorage('old');
    expect(await storage.read('root')).toEqual(texts({'': 'everything'}));
    await storage.replace('root', texts({posts: 'one'}));
    await storage.change('root', texts({names: 'ada'}), []);
    expect(await openStorage('old').read('root')).toEqual(texts({posts: 'one', names: 'ada'}));
});

it('shuts out a tab that still holds what another one removed', async () => {
    const restarts = vi.fn();
    const [here, there] = [openStorage('shared', restarts), openStorage('shared', restarts)];
    await here.read('root');
    await there.read('root');
    await here.replace('root', texts({posts: 'secret'}));
    await there.replace('root', texts({posts: 'secret, too'}));

    const removal = here.remove('root');
    const next = here.replace('root', texts({posts: 'next user'}));
    const late = there.change('root', texts({posts: 'secret'}), []);
    const later = there.replace('root', texts({posts: 'secret'}));
    await removal;
    await next;
    await expect(late).rejects.toThrow();
    await expect(later).rejects.toThrow();

    expect(await here.read('root')).toEqual(texts({posts: 'next user'}));
    expect(restarts).toHaveBeenCalled();
});

it('keeps a document when what should take its place is refused', async () => {
    const storage = openStorage('refused');
    await storage.replace('root', texts({posts: 'one'}));
    vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementationOnce(() => {
        throw new DOMException('The value is too large.', 'DataCloneError');
    });
    await expect(storage.replace('root', texts({posts: 'two'}))).rejects.toThrow('too large');
    expect(await storage.read('root')).toEqual(texts({posts: 'one'}));
});

it('changes nothing in a database that the browser has thrown away', async () => {
    const open = vi.spyOn(indexedDB, 'open');
    const storage = openStorage('lost');
    await storage.replace('root', texts({posts: 'one', names: 'ada'}));
    forceCloseDatabase(open.mock.results[0]?.value.result);
    await expect(storage.change('root', texts({posts: 'two'}), [])).rejects.toThrow('not known');
    await storage.replace('root', texts({posts: 'two'}));
    await storage.change('root', texts({names: 'ada'}), []);
    expect(await storage.read('root')).toEqual(texts({posts: 'two', names: 'ada'}));
});
