import type {GifRecord, GifSearch, GifState} from '@/model/gifs';
import {merge, put, putAll} from '@/utils/records';
import {combine, slice} from '../slice';

type Search = GifState['search'];

const enter = (search: Search, term: string, change: (earlier: GifSearch) => GifSearch): Search => {
    const results = search.resultsByTerm ?? {};
    const earlier = results[term] ?? {};
    return {...search, resultsByTerm: put(results, term, {...earlier, ...change(earlier)})};
};

/** An answer to a search also makes its text the one that the user looks at. */
const answer = (search: Search, searchText: string, change: (earlier: GifSearch) => GifSearch): Search => ({
    ...enter(search, searchText, change),
    searchText,
});

const idsOf = (gifs: GifRecord[]) => gifs.flatMap(({gfyId}) => gfyId || []);
const addItems = (items: string[] = [], gifs: GifRecord[]) => [
    ...items,
    ...idsOf(gifs.filter(({width, height}) => width && height)),
];

const selectText = (search: Search, {searchText}: {searchText: string}) => merge(search, {searchText});

/** What a search service for moving pictures has answered. */
export const gifs = combine<GifState>({
    app: slice<GifState['app']>({}, {SAVE_APP_PROPS: (app, {props}) => merge(app, props)}),
    categories: slice<GifState['categories']>(
        {},
        {
            REQUEST_CATEGORIES_LIST: categories => merge(categories, {isFetching: true}),
            CATEGORIES_LIST_FAILURE: categories => merge(categories, {isFetching: false}),
            CATEGORIES_LIST_RECEIVED: ({tagsList = []}, {cursor, tags}) => {
                const shown = tags.flatMap(({tag, gfycats: [first]}) =>
                    first?.width ? {tagName: tag, gfyId: first.gfyId ?? ''} : [],
                );
                return {
                    isFetching: false,
                    cursor,
                    hasMore: Boolean(cursor),
                    tagsList: [...tagsList, ...shown],
                    tagsDict: Object.fromEntries(shown.map(({tagName}) => [tagName, true])),
                };
            },
        },
    ),
    search: slice<Search>(
        {},
        {
            SELECT_SEARCH_TEXT: selectText,
            UPDATE_SEARCH_TEXT: selectText,
            SAVE_SEARCH_BAR_TEXT: (search, {searchBarText}) => merge(search, {searchBarText}),
            SAVE_SEARCH_SCROLL_POSITION: (search, {scrollPosition}) => merge(search, {scrollPosition}),
            SAVE_SEARCH_PRIOR_LOCATION: (search, {priorLocation}) => merge(search, {priorLocation}),
            CLEAR_SEARCH_RESULTS: search => ({...search, searchText: '', resultsByTerm: {}}),
            INVALIDATE_SEARCH_TEXT: (search, {searchText}) => enter(search, searchText, () => ({didInvalidate: true})),
            REQUEST_SEARCH: (search, {searchText}) =>
                enter(search, searchText, ({pages = {}}) => ({isFetching: true, didInvalidate: false, pages})),
            RECEIVE_SEARCH: (search, {searchText, gfycats, count, found, start, currentPage, cursor}) =>
                answer(search, searchText, ({items = [], pages = {}}) => ({
                    isFetching: false,
                    items: addItems(items, gfycats),
                    moreRemaining: items.length + gfycats.length < found,
                    count,
                    found,
                    start,
                    currentPage,
                    cursor,
                    pages: put(pages, String(currentPage), idsOf(gfycats)),
                })),
            RECEIVE_CATEGORY_SEARCH: (search, {searchText, gfycats, cursor}) =>
                answer(search, searchText, ({items}) => ({
                    isFetching: false,
                    items: addItems(items, gfycats),
                    cursor,
                    moreRemaining: Boolean(cursor),
                })),
            RECEIVE_SEARCH_END: (search, {searchText}) =>
                answer(search, searchText, () => ({isFetching: false, moreRemaining: false})),
            SEARCH_FAILURE: (search, {searchText}) =>
                answer(search, searchText, () => ({
                    isFetching: false,
                    items: [],
                    moreRemaining: false,
                    count: 0,
                    found: 0,
                    start: 0,
                    isEmpty: true,
                })),
        },
    ),
    cache: slice<GifState['cache']>(
        {},
        {
            CACHE_GIFS: (cache, {gifs}) => ({
                ...cache,
                gifs: putAll(cache.gifs ?? {}, gifs, ({gfyId = ''}) => gfyId),
                updating: false,
            }),
            CACHE_REQUEST: (cache, {payload}) => merge(cache, payload),
        },
    ),
});
