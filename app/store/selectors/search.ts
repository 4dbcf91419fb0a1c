import {makeGetPostsForIds} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';

const getPostsForIds = makeGetPostsForIds();

export const getSearchResults = (state: GlobalState) => getPostsForIds(state, state.entities.search.results);

/** Post id to the words in it that were found. */
export const getSearchMatches = (state: GlobalState): Record<string, string[]> => state.entities.search.matches;
