/*
 * Keeps the state of a GIF picker: its categories, its search results by search text, and cached
 * GIFs. A search passes from a request, which marks its entry as fetching, to results, an end or a
 * failure, which clear that mark. Two helpers carry these steps: one changes the entry of a text,
 * the other also makes that text the current one. Paged results accumulate in one item list, while
 * the ids of each page are kept apart.
 */
import type {GifRecord, GifSearch, GifTag} from '@/model/gifs';
import type {GifsState} from '@/store/state';
import {merge, put, putAll} from '@/utils/records';
import {combineReducers, type NoData, slice} from '../slice';

/**
 * The search text is itself the key of the stored results, so the actions of one search must carry
 * exactly the same text.
 */
export interface GifTypes {
    SAVE_APP_PROPS: {props: Record<string, unknown>};
    REQUEST_CATEGORIES_LIST: NoData;
    CATEGORIES_LIST_RECEIVED: {cursor?: string; tags: GifTag[]};
    CATEGORIES_LIST_FAILURE: NoData;
    SELECT_SEARCH_TEXT: {searchText: string};
    UPDATE_SEARCH_TEXT: {searchText: string};
    SAVE_SEARCH_BAR_TEXT: {searchBarText: string};
    SAVE_SEARCH_SCROLL_POSITION: {scrollPosition: number};
    SAVE_SEARCH_PRIOR_LOCATION: {priorLocation: unknown};
    CLEAR_SEARCH_RESULTS: NoData;
    INVALIDATE_SEARCH_TEXT: {searchText: string};
    REQUEST_SEARCH: {searchText: string};
    RECEIVE_SEARCH: {
        searchText: string;
        gfycats: GifRecord[];
        count: number;
        found: number;
        start: number;
        currentPage: number;
        cursor?: string;
    };
    RECEIVE_CATEGORY_SEARCH: {searchText: string; gfycats: GifRecord[]; cursor?: string};
    RECEIVE_SEARCH_END: {searchText: string};
    SEARCH_FAILURE: {searchText: string};
    CACHE_GIFS: {gifs: GifRecord[]};
    CACHE_REQUEST: {payload: Record<string, unknown>};
}

type Search = GifsState['search'];
type Change = (results: GifSearch) => GifSearch;

/**
 * Lays the change over the stored entry, so fields that the change leaves out survive. A text seen
 * for the first time starts with an empty entry.
 */
const updateResults = (search: Search, searchText: string, change: Change): Search => {
    const {resultsByTerm = {}} = search;
    const results = resultsByTerm[searchText] ?? {};
    return {...search, resultsByTerm: put(resultsByTerm, searchText, {...results, ...change(results)})};
};

/** Results also make their search text the current one. */
const receiveResults = (search: Search, searchText: string, change: Change): Search => ({
    ...updateResults(search, searchText, change),
    searchText,
});

/**
 * An empty array flattens to nothing, so GIFs without an id are skipped.
 */
const getIds = (gifs: GifRecord[]): string[] => gifs.flatMap(({gfyId}) => gfyId || []);

/**
 * GIFs with a missing or zero width or height are left out of the items, though getIds alone still
 * lists them for their page.
 */
const addItems = (items: string[], gifs: GifRecord[]): string[] => [
    ...items,
    ...getIds(gifs.filter(({width, height}) => width && height)),
];

const setSearchText = (search: Search, {searchText}: {searchText: string}) => merge(search, {searchText});

/** The categories, searches and cached GIFs of a GIF search service. The app dispatches none of these actions. */
export const gifs = combineReducers<GifsState>({
    app: slice<GifsState['app']>({}, {SAVE_APP_PROPS: (app, {props}) => merge(app, props)}),
    categories: slice<GifsState['categories']>(
        {},
        {
            // Merging keeps the categories loaded so far while more are fetched.
            REQUEST_CATEGORIES_LIST: categories => merge(categories, {isFetching: true}),
            CATEGORIES_LIST_FAILURE: categories => merge(categories, {isFetching: false}),
            CATEGORIES_LIST_RECEIVED: ({tagsList = []}, {cursor, tags}) => {
                // Only the first GIF of a tag is looked at, as the category's picture. A tag with
                // no GIFs, or whose first one has no width, gives no category.
                const received = tags.flatMap(({tag, gfycats: [first]}) =>
                    first?.width ? {tagName: tag, gfyId: first.gfyId ?? ''} : [],
                );
                // New categories go behind the earlier ones, while cursor and tagsDict describe
                // this batch alone. A missing or empty cursor means there are no more.
                return {
                    isFetching: false,
                    cursor,
                    hasMore: Boolean(cursor),
                    tagsList: [...tagsList, ...received],
                    tagsDict: Object.fromEntries(received.map(({tagName}) => [tagName, true])),
                };
            },
        },
    ),
    search: slice<Search>(
        {},
        {
            SELECT_SEARCH_TEXT: setSearchText,
            UPDATE_SEARCH_TEXT: setSearchText,
            SAVE_SEARCH_BAR_TEXT: (search, {searchBarText}) => merge(search, {searchBarText}),
            SAVE_SEARCH_SCROLL_POSITION: (search, {scrollPosition}) => merge(search, {scrollPosition}),
            SAVE_SEARCH_PRIOR_LOCATION: (search, {priorLocation}) => merge(search, {priorLocation}),
            // Clears the results and the current text, but leaves the search bar's text and the
            // scroll position.
            CLEAR_SEARCH_RESULTS: search => ({...search, searchText: '', resultsByTerm: {}}),
            // Marks the results as outdated without removing them or changing the current text.
            // The next request for the text takes the mark away.
            INVALIDATE_SEARCH_TEXT: (search, {searchText}) =>
                updateResults(search, searchText, () => ({didInvalidate: true})),
            // Items from earlier pages stay in the entry while the next page is fetched. The
            // current text changes only when an answer arrives.
            REQUEST_SEARCH: (search, {searchText}) =>
                updateResults(search, searchText, ({pages = {}}) => ({isFetching: true, didInvalidate: false, pages})),
            // The rest of the action, such as count, found and currentPage, goes into the entry as
            // it is. With 2 items stored and 2 GIFs received, more remain if 5 were found, but not
            // if 4 were.
            RECEIVE_SEARCH: (search, {searchText, gfycats, ...page}) =>
                receiveResults(search, searchText, ({items = [], pages = {}}) => ({
                    ...page,
                    isFetching: false,
                    items: addItems(items, gfycats),
                    moreRemaining: items.length + gfycats.length < page.found,
                    pages: put(pages, String(page.currentPage), getIds(gfycats)),
                })),
            // This answer has no total to compare with, so the cursor alone decides whether more
            // remain.
            RECEIVE_CATEGORY_SEARCH: (search, {searchText, gfycats, cursor}) =>
                receiveResults(search, searchText, ({items = []}) => ({
                    isFetching: false,
                    items: addItems(items, gfycats),
                    cursor,
                    moreRemaining: Boolean(cursor),
                })),
            // Ends the search but keeps the items collected so far.
            RECEIVE_SEARCH_END: (search, {searchText}) =>
                receiveResults(search, searchText, () => ({isFetching: false, moreRemaining: false})),
            // Unlike the end of a search, a failure empties the items and sets the counts to zero.
            // It too makes its text the current one.
            SEARCH_FAILURE: (search, {searchText}) =>
                receiveResults(search, searchText, () => ({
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
    cache: slice<GifsState['cache']>(
        {},
        {
            // Adds to the GIFs cached before, and creates the map on first use.
            CACHE_GIFS: (cache, {gifs}) => ({
                ...cache,
                gifs: putAll(cache.gifs ?? {}, gifs, ({gfyId = ''}) => gfyId),
                updating: false,
            }),
            CACHE_REQUEST: (cache, {payload}) => merge(cache, payload),
        },
    ),
});
