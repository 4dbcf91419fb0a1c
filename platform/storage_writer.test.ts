/*
 * Plays through the life of a page that leaves its writes to a worker: start, work, being left and
 * coming back. `SlowWorker` loads the real worker code into the same global scope and holds
 * messages back until `work` is called, so the test decides whether the page or the worker gets to
 * a change first.
 */
import 'fake-indexeddb/auto';
import {expect, it, vi} from 'vitest';
import {openStorage} from './storage';

/** Runs the worker in the same program. It comes to its messages when it is told to. */
class SlowWorker {
    static waiting: unknown[] = [];
    onmessage?: (event: {data: unknown}) => void;
    postMessage = (message: unknown) => SlowWorker.waiting.push(message);

    constructor(_file: URL, {name}: {name: string}) {
        // Must be set before the import, because the worker code reads its name while it loads.
        vi.stubGlobal('name', name);
        vi.stubGlobal('postMessage', (data: unknown) => this.onmessage?.({data}));
        import('./storage_worker');
    }

    static work() {
        for (const data of SlowWorker.waiting.splice(0)) {
            (globalThis as unknown as SlowWorker).onmessage?.({data});
        }
    }
}

const texts = (posts: string) => new Map([['posts', posts]]);

it('keeps what a worker had not come to when the page is left', async () => {
    const page = Object.assign(new EventTarget(), {visibilityState: 'visible'});
    vi.stubGlobal('document', page);
    vi.stubGlobal('window', page);
    vi.stubGlobal('Worker', SlowWorker);
    const storage = openStorage('worker');
    const read = async () => Object.fromEntries(await openStorage('worker').read('root'));
    const save = vi.fn(() => storage.change('root', new Map([['draft', 'Hi']]), ['names']));
    page.addEventListener('pagehide', save, {once: true});
    await storage.replace('root', new Map([...texts('one'), ['names', 'ada']]));
    // The page writes by itself until the worker reports that it is ready, so the change is
    // repeated until one lands in the queue.
    await vi.waitFor(async () => {
        storage.change('root', texts('two'), []);
        expect(SlowWorker.waiting).toHaveLength(1);
    });
    SlowWorker.work();
    await vi.waitFor(async () => expect(await read()).toEqual({posts: 'two', names: 'ada'}));

    const left = storage.change('root', texts('three'), []);
    // 'three' is still in the queue when `save` runs. Both become one write, which drops `names`
    // and settles both promises.
    page.dispatchEvent(new Event('pagehide'));
    await Promise.all([left, save.mock.results[0]?.value]);
    expect(await read()).toEqual({posts: 'three', draft: 'Hi'});

    page.dispatchEvent(new Event('visibilitychange'));
    const last = storage.change('root', texts('four'), []);
    // The worker does it after all, and too late.
    page.dispatchEvent(new Event('pagehide'));
    // The queue still holds 'three' as well as 'four'. The page has written both itself, so the
    // unique index refuses them here, and the worker's answers no longer find a task.
    SlowWorker.work();
    await last;
    expect(await read()).toEqual({posts: 'four', draft: 'Hi'});

    page.dispatchEvent(new Event('visibilitychange'));
    const next = storage.change('root', texts('five'), []);
    SlowWorker.work();
    await next;
    expect(await read()).toEqual({posts: 'five', draft: 'Hi'});
});
