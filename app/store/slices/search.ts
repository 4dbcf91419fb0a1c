import type {PostListResponse, PostRecord, PostSearchResponse} from '@/model/posts/types';
import type {CurrentSearch, RecentSearch, SearchParams} from '@/model/search';
import type {PreferenceRecord} from '@/model/settings/preferences';
import {Preferences} from '@/model/settings/preferences';
import type {SearchState} from '@/store/state';
import type {ById} from '@/utils/records';
import {drop, put, putOrDrop, removeItem, union} from '@/utils/records';
import {combineReducers, type NoData, slice} from '../slice';

export interface SearchTypes {
    /** `isGettingMore` says that the next page of a search is requested. */
    SEARCH_POSTS_REQUEST: {isGettingMore: boolean};
    SEARCH_POSTS_SUCCESS: NoData;
    SEARCH_POSTS_FAILURE: {error: unknown};
    RECEIVED_SEARCH_POSTS: {data: PostSearchResponse; isGettingMore?: boolean};
    RECEIVED_SEARCH_FLAGGED_POSTS: {data: PostListResponse};
    RECEIVED_SEARCH_PINNED_POSTS: {data: {channelId: string; pinned: PostListResponse}};
    /** Stores the current search of a team, and adds it to the recent ones. `isEnd`: there are no more results. */
    RECEIVED_SEARCH_TERM: {data: {teamId: string; params: SearchParams; isEnd: boolean}};
    /** Removes the results of the last search and the list of saved posts. */
    REMOVE_SEARCH_POSTS: NoData;
    REMOVE_SEARCH_TERM: {data: {teamId: string; terms: string}};

    /* Unused: only app/unused dispatches these, if anything. */
    REMOVE_SEARCH_PINNED_POSTS: {data: {channelId: string}};
}

const flaggedIn = (preferences: PreferenceRecord[] = []): string[] =>
    preferences.filter(({category}) => category === Preferences.CATEGORY_FLAGGED_POST).map(({name}) => name);

const flagged = slice<string[]>([], {
    RECEIVED_SEARCH_FLAGGED_POSTS: (_ids, {data}) => data.order,
    POST_REMOVED: (ids, {data}) => removeItem(ids, data.id),
    RECEIVED_PREFERENCES: (ids, {data}) => {
        const added = union(ids, flaggedIn(data)).slice(ids.length);
        return added.length ? [...added.reverse(), ...ids] : ids;
    },
    DELETED_PREFERENCES: (ids, {data}) => removeItem(ids, ...flaggedIn(data)),
    REMOVE_SEARCH_POSTS: () => [],
});

function unpin(pinned: ById<string[]>, {data}: {data: PostRecord}): ById<string[]> {
    const ids = pinned[data.channel_id];
    return ids ? put(pinned, data.channel_id, removeItem(ids, data.id)) : pinned;
}

const pinned = slice<ById<string[]>>(
    {},
    {
        RECEIVED_SEARCH_PINNED_POSTS: (channels, {data}) =>
            put(channels, data.channelId, data.pinned.order.toReversed()),
        RECEIVED_POST: (channels, action) => {
            const {id, channel_id: channelId, is_pinned: isPinned} = action.data;
            const ids = channels[channelId] ?? [];
            return isPinned ? put(channels, channelId, ids.includes(id) ? ids : [id, ...ids]) : unpin(channels, action);
        },
        POST_DELETED: unpin,
        POST_REMOVED: unpin,
        REMOVE_SEARCH_PINNED_POSTS: (channels, {data}) => drop(channels, data.channelId),
    },
);

const results = slice<string[]>([], {
    RECEIVED_SEARCH_POSTS: (ids, {data, isGettingMore}) => (isGettingMore ? union(ids, data.order) : data.order),
    POST_REMOVED: (ids, {data}) => removeItem(ids, data.id),
    REMOVE_SEARCH_POSTS: () => [],
});

const matches = slice<ById<string[]>>(
    {},
    {
        RECEIVED_SEARCH_POSTS: (stored, {data, isGettingMore}) => ({...(isGettingMore && stored), ...data.matches}),
        POST_REMOVED: (stored, {data}) => drop(stored, data.id),
        REMOVE_SEARCH_POSTS: () => ({}),
    },
);

const recent = slice<ById<RecentSearch[]>>(
    {},
    {
        RECEIVED_SEARCH_TERM: (teams, {data: {teamId, params}}) => {
            const searches = teams[teamId] ?? [];
            const search = {terms: params.terms, isOrSearch: params.is_or_search};
            const index = searches.findIndex(({terms}) => terms === params.terms);
            return put(teams, teamId, index < 0 ? [...searches, search] : searches.with(index, search));
        },
        REMOVE_SEARCH_TERM: (teams, {data}) => {
            const searches = teams[data.teamId];
            return searches
                ? put(teams, data.teamId, removeItem(searches, ...searches.filter(({terms}) => terms === data.terms)))
                : teams;
        },
        RECEIVED_LOCAL_DATA: (teams, {data}) => putOrDrop(teams, data.recentSearches),
    },
);

const current = slice<ById<CurrentSearch>>(
    {},
    {RECEIVED_SEARCH_TERM: (teams, {data: {teamId, params, isEnd}}) => put(teams, teamId, {params, isEnd})},
);

const endSearch = {
    SEARCH_POSTS_SUCCESS: () => false,
    SEARCH_POSTS_FAILURE: () => false,
    REMOVE_SEARCH_POSTS: () => false,
};

/** The results of the last search for posts, the saved and pinned posts, and the searches of each team. */
export const search = combineReducers<SearchState>({
    flagged,
    pinned,
    results,
    matches,
    recent,
    current,
    isSearchingTerm: slice(false, {
        SEARCH_POSTS_REQUEST: (_, {isGettingMore}) => !isGettingMore,
        ...endSearch,
    }),
    isSearchGettingMore: slice(false, {
        SEARCH_POSTS_REQUEST: (_, {isGettingMore}) => isGettingMore,
        ...endSearch,
    }),
});
