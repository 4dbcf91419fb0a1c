/*
 * Runs sequences of actions through the GIF reducer, to check how pages of results and batches of
 * categories add up.
 */
import {expect, it} from 'vitest';
import type {GifsState} from '@/store/state';
import type {Action} from '../actions';
import {gifs} from './gifs';

/**
 * Starts from undefined, so each slice begins with its own initial state.
 */
const run = (...actions: Action[]) => actions.reduce<GifsState | undefined>(gifs, undefined);

const gif = (gfyId: string, width = 1) => ({gfyId, width, height: 1});
/**
 * The search finds 4 GIFs in all, so two pages of two complete it.
 */
const page = (currentPage: number, ...gfycats: Array<ReturnType<typeof gif>>): Action => ({
    type: 'RECEIVE_SEARCH',
    searchText: 'cat',
    gfycats,
    currentPage,
    count: gfycats.length,
    found: 4,
    start: 0,
});

it('collects the pages of a search until the last one', () => {
    const first = run({type: 'REQUEST_SEARCH', searchText: 'cat'}, page(1, gif('a'), gif('b')));
    expect(first?.search).toMatchObject({
        searchText: 'cat',
        resultsByTerm: {cat: {isFetching: false, items: ['a', 'b'], moreRemaining: true}},
    });
    // GIF c has no width, so it is left out of the items but stays in its page. Both received GIFs
    // still count towards the total: 2 + 2 is not below 4.
    const results = gifs(first, page(2, gif('c', 0), gif('d'))).search.resultsByTerm?.cat;
    expect(results).toMatchObject({
        items: ['a', 'b', 'd'],
        moreRemaining: false,
        pages: {1: ['a', 'b'], 2: ['c', 'd']},
    });
});

it('collects categories that have a picture', () => {
    const received = (cursor: string, ...tags: string[]): Action => ({
        type: 'CATEGORIES_LIST_RECEIVED',
        cursor,
        tags: tags.map(tag => ({tag, gfycats: tag ? [gif(`${tag}1`)] : []})),
    });
    // The list holds both batches, but tagsDict only the last. The empty cursor ends the loading.
    expect(run(received('next', 'cats', ''), received('', 'dogs'))?.categories).toEqual({
        isFetching: false,
        cursor: '',
        hasMore: false,
        tagsList: [
            {tagName: 'cats', gfyId: 'cats1'},
            {tagName: 'dogs', gfyId: 'dogs1'},
        ],
        tagsDict: {dogs: true},
    });
});
