import 'fake-indexeddb/auto';
import {expect, it, vi} from 'vitest';
import {openStorage} from './storage';

/** Runs the worker in the same program. It comes to its messages when it is told to. */
class SlowWorker {
    static waiting: unknown[] = [];
    onmessage?: (event: {data: unknown}) => void;
    postMessage = (message: unknown) => SlowWorker.waiting.push(message);

    constructor(_file: URL, {name}: {name: string}) {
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
    await storage.replace('root', texts('one'));
    await vi.waitFor(async () => {
        storage.change('root', texts('two'), []);
        expect(SlowWorker.waiting).toHaveLength(1);
    });
    SlowWorker.work();
    await vi.waitFor(async () => expect(await openStorage('worker').read('root')).toEqual(texts('two')));

    const left = storage.change('root', texts('three'), []);
    page.dispatchEvent(new Event('pagehide'));
    const last = storage.change('root', new Map([['names', 'ada']]), []);
    await last;
    expect(await openStorage('worker').read('root')).toEqual(new Map([['names', 'ada'], ...texts('three')]));
    SlowWorker.work();
    await left;

    page.dispatchEvent(new Event('visibilitychange'));
    const next = storage.change('root', texts('four'), []);
    SlowWorker.work();
    await next;
    expect(await openStorage('worker').read('root')).toEqual(new Map([['names', 'ada'], ...texts('four')]));
});
