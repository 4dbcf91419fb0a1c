/*
 * Drives a list against a source whose requests stay open until the test answers them. Page and
 * search requests land in one queue, `asked`, from which `answerNext` takes the oldest, settles it
 * and returns its page number or term. Fake timers control the typing pause.
 */
import {beforeEach, expect, test, vi} from 'vitest';
import {PagedSearch, type PagedSource, SEARCH_PAUSE} from './paged_search';

type Answer = Awaited<ReturnType<PagedSource<string>['fetchPage']>>;

const asked: Array<{what: number | string; answer: (answer: Answer) => Promise<void>}> = [];

const ask = (what: number | string) =>
    new Promise<Answer>(resolve => {
        asked.push({
            what,
            answer: async answer => {
                resolve(answer);
                // Advancing by zero lets the pending promise callbacks run, so the list's state is
                // updated before the test goes on.
                await vi.advanceTimersByTimeAsync(0);
            },
        });
    });

const open = () => new PagedSearch(() => ({fetchPage: ask, search: ask}));

async function answerNext(answer: Answer) {
    const next = asked.shift();
    await next?.answer(answer);
    return next?.what;
}

beforeEach(() => {
    vi.useFakeTimers();
    asked.length = 0;
});

test('pages come one at a time, a failed one again, and none after an empty one', async () => {
    const list = open();
    list.loadMore();
    list.loadMore();
    expect(await answerNext({data: ['a']})).toBe(0);
    expect(asked).toEqual([]);

    list.loadMore();
    expect(await answerNext({error: 'no network'})).toBe(1);
    expect(list.getState()).toMatchObject({items: ['a'], error: 'no network', loading: false});
    // `loadMore` does nothing while an error is set; `retry` clears it and asks for page 1 again.
    list.loadMore();
    expect(asked).toEqual([]);
    list.retry();
    expect(await answerNext({data: ['b']})).toBe(1);

    list.loadMore();
    expect(await answerNext({data: []})).toBe(2);
    list.loadMore();
    expect(asked).toEqual([]);
    expect(list.getState()).toMatchObject({items: ['a', 'b'], error: undefined, isComplete: true});
});

test('only the answer to the latest term counts', async () => {
    const list = open();
    for (const term of ['s', 'so', 'soil']) {
        list.setTerm(term);
    }
    // Each `setTerm` cancels the timer before it, so only 'soil' is searched for.
    await vi.advanceTimersByTimeAsync(SEARCH_PAUSE);
    const first = asked.shift();
    list.setTerm('seed');
    await vi.advanceTimersByTimeAsync(SEARCH_PAUSE);
    expect(await answerNext({data: ['seeds']})).toBe('seed');
    // This answer comes too late: `setTerm('seed')` has already made the search for 'soil'
    // outdated.
    await first?.answer({data: ['soils']});
    expect(first?.what).toBe('soil');
    expect(list.getState()).toMatchObject({results: ['seeds'], loading: false});

    // No page has been fetched yet, so a blank term asks for page 0 at once, without the pause.
    list.setTerm('');
    expect(await answerNext({data: ['a']})).toBe(0);
    expect(list.getState()).toMatchObject({items: ['a'], results: undefined, loading: false});
});

test('a list that is refreshed keeps its content until the new one comes, whatever was still awaited', async () => {
    const list = open();
    list.loadMore();
    await answerNext({data: ['a']});
    list.loadMore();
    const late = asked.shift();
    list.refresh();
    expect(list.getState()).toMatchObject({items: ['a'], refreshing: true});
    expect(await answerNext({data: ['z']})).toBe(0);
    // Page 1 was asked for before the refresh, so its answer is dropped, not appended after 'z'.
    await late?.answer({data: ['b']});
    expect(list.getState()).toMatchObject({items: ['z'], refreshing: false, loading: false});
});
