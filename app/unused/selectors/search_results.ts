import type {CurrentSearch} from '@/model/search';
import {getCurrentTeamId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import {makeGetPostsForIds} from '@/unused/selectors/posts';

const getPostsForIds = makeGetPostsForIds();

/** The posts of the last search, in the order of the server. Undefined where a post is not stored. */
export const getSearchResults = (state: GlobalState) => getPostsForIds(state, state.entities.search.results);

/** Post id to the words that the search has found in it. */
export const getSearchMatches = (state: GlobalState): Record<string, string[]> => state.entities.search.matches;

/** The latest search for posts in the current team. */
export const getCurrentSearchForCurrentTeam = (state: GlobalState): CurrentSearch | undefined =>
    state.entities.search.current[getCurrentTeamId(state)];
