/*
 * Drives `usePagedSearch` with requests that stay open until a test answers them, so that the test
 * decides the order of the answers. Page and search requests join one queue, from which
 * `answerNext` takes the oldest; a test that shifts an entry itself can answer it late. Timers are
 * faked, so a debounced search starts only when a helper advances the time.
 */
import {afterEach, beforeEach, expect, test, vi} from 'vitest';
import type {ActionResult, AsyncAction} from '@/actions/server_call';
import {runHook} from '../../test/support/run_hook';
import {openApp} from '../../test/support/test_app';
import {SEARCH_DEBOUNCE_MS} from './use_debounced_term';
import {usePagedSearch} from './use_paged_search';

type Answer = ActionResult<readonly string[]>;

let requests: Array<{subject: number | string; answer: (answer: Answer) => void}> = [];

/**
 * Creating the action requests nothing: the queue grows only when the action runs, so it shows
 * what the hook has really asked for.
 */
const request =
    (subject: number | string): AsyncAction<readonly string[]> =>
    () =>
        new Promise<Answer>(answer => requests.push({subject, answer}));

/** Answers the oldest request and returns its page number or search term. */
async function answerNext(answer: Answer) {
    const next = requests.shift();
    next?.answer(answer);
    await vi.advanceTimersByTimeAsync(50);
    return next?.subject;
}

const useList = () => usePagedSearch({getPage: request, search: request});
let getList: () => ReturnType<typeof useList>;

/** Runs an action of the user, and waits for the debounced search and the next render. */
async function act(action: (list: ReturnType<typeof useList>) => void) {
    action(getList());
    await vi.advanceTimersByTimeAsync(3 * SEARCH_DEBOUNCE_MS);
}

beforeEach(async () => {
    requests = [];
    const app = await openApp('http://127.0.0.1:1');
    vi.useFakeTimers();
    getList = runHook(app, useList);
    await vi.advanceTimersByTimeAsync(50);
});
afterEach(() => {
    vi.useRealTimers();
});

test('loads one page at a time, until a page is empty', async () => {
    // Page 0 is pending since the first render, so this asks for 0 + 1 = 1 page, which changes
    // nothing.
    await act(({loadMore}) => loadMore());
    expect(await answerNext({data: ['a']})).toBe(0);
    expect(requests).toEqual([]);

    await act(({loadMore}) => loadMore());
    expect(await answerNext({error: 'refused'})).toBe(1);
    expect(getList()).toMatchObject({items: ['a'], status: 'failed', error: 'refused'});
    await act(({retry}) => retry());
    expect(await answerNext({data: ['b']})).toBe(1);

    await act(({loadMore}) => loadMore());
    expect(await answerNext({data: []})).toBe(2);
    await act(({loadMore}) => loadMore());
    expect(requests).toEqual([]);
    expect(getList()).toMatchObject({items: ['a', 'b'], status: 'ready', isComplete: true});
});

test('shows only the results of the latest search term', async () => {
    await answerNext({data: ['a']});
    // No time passes between these terms, so only the last one outlives the debounce. Otherwise,
    // `first` would be the request for "s".
    for (const term of ['s', 'so', 'soil']) {
        getList().setTerm(term);
    }
    await act(({setTerm}) => setTerm('soil'));
    const first = requests.shift();
    await act(({setTerm}) => setTerm('seed'));
    expect(await answerNext({data: ['seeds']})).toBe('seed');
    first?.answer({data: ['soils']});
    await vi.advanceTimersByTimeAsync(50);
    expect(first?.subject).toBe('soil');
    expect(getList()).toMatchObject({results: ['seeds'], status: 'ready'});

    // Clearing the term needs no request: the page from before the search is still there, and
    // without a load the status is `ready`.
    await act(({setTerm}) => setTerm(''));
    expect(getList()).toMatchObject({term: '', items: ['a'], results: undefined, status: 'ready'});
});

test('a refresh loads the first page again and ignores a pending request', async () => {
    await answerNext({data: ['a']});
    await act(({loadMore}) => loadMore());
    const late = requests.shift();
    await act(({refresh}) => refresh());
    expect(getList().refreshing).toBe(true);
    // Two pages are still wanted after the refresh, so the hook needs page 1 again after this
    // answer, but `refreshing` already ends with page 0.
    expect(await answerNext({data: ['z']})).toBe(0);
    late?.answer({data: ['b']});
    await vi.advanceTimersByTimeAsync(50);
    expect(getList()).toMatchObject({items: ['z'], refreshing: false});
});
