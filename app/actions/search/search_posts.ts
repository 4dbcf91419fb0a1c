import {type AsyncAction, callServer, reportFailure} from '@/actions/server_call';
import {analytics} from '@/analytics';
import type {Client} from '@/client/client';
import type {PostSearchResponse} from '@/model/posts/types';
import type {SearchParams} from '@/model/search';
import {perServices} from '@/services';
import {type Action, type ActionOf, batchActions} from '@/store/actions';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getCurrentUserMentionKeys} from '@/store/selectors/users/users';
import type {Thunk} from '@/store/store';
import {latestOnly} from '@/utils/latest_only';
import {foundPostRecords} from './found_posts';

/* There is one list of found posts, which the last search fills, be it for words or for mentions. */

const SEARCH_PAGE_SIZE = 20;
const CHANNEL_WIDE = ['@channel', '@all', '@here'];

const searchOf = perServices(latestOnly);

/** Asks for posts, unless something else is searched for before they have come. */
const find =
    (
        call: (client: Client) => Promise<PostSearchResponse>,
        recordsOf: (found: PostSearchResponse) => Action[],
    ): AsyncAction<PostSearchResponse> =>
    async (dispatch, _getState, services) => {
        const isWanted = searchOf(services)();
        const result = await dispatch(callServer(call, {report: false}));
        if (!result.data) {
            return dispatch(reportFailure(result.error, {onFailure: isWanted() ? 'SEARCH_POSTS_FAILURE' : undefined}));
        }
        const found = await dispatch(foundPostRecords(result.data));
        if (isWanted()) {
            dispatch(batchActions([...found, ...recordsOf(result.data)], 'SEARCH_POST_BATCH'));
        }
        return result;
    };

const search =
    (teamId: string, params: SearchParams & {page: number}): AsyncAction<PostSearchResponse> =>
    dispatch => {
        const isGettingMore = params.page > 0;
        dispatch({type: 'SEARCH_POSTS_REQUEST', isGettingMore});
        return dispatch(
            find(
                client => client.searchPostsWithParams(teamId, params),
                data => [
                    {type: 'RECEIVED_SEARCH_POSTS', data, isGettingMore},
                    {
                        type: 'RECEIVED_SEARCH_TERM',
                        data: {teamId, params, isEnd: data.order.length < SEARCH_PAGE_SIZE},
                    },
                    {type: 'SEARCH_POSTS_SUCCESS'},
                ],
            ),
        );
    };

export const searchPostsWithParams = (teamId: string, params: Omit<SearchParams, 'page' | 'per_page'>) =>
    search(teamId, {...params, page: 0, per_page: SEARCH_PAGE_SIZE});

/** The next page of the team's latest search, if there is one that isn't on its way. */
export const getMorePostsForSearch = (): Thunk => (dispatch, getState) => {
    const state = getState();
    const teamId = getCurrentTeamId(state);
    const {current, isSearchingTerm, isSearchGettingMore} = state.entities.search;
    const last = current[teamId];
    if (last && !last.isEnd && !isSearchingTerm && !isSearchGettingMore) {
        dispatch(search(teamId, {...last.params, page: (last.params.page ?? 0) + 1}));
    }
};

/** Searches all teams for what tells the user of a message, but for the calls to whole channels. */
export const getRecentMentions = (): AsyncAction<PostSearchResponse> => (dispatch, getState) => {
    const keys = getCurrentUserMentionKeys(getState()).map(({key}) => key);
    const terms = `${keys
        .filter(key => !CHANNEL_WIDE.includes(key))
        .join(' ')
        .trim()} `;
    analytics.trackAPI('api_posts_search_mention');
    return dispatch(
        find(
            client => client.searchPosts('', terms, true),
            data => [{type: 'RECEIVED_SEARCH_POSTS', data}],
        ),
    );
};

/** Forgets what was found, and what is still being searched for. */
export const clearSearch = (): Thunk => (dispatch, _getState, services) => {
    searchOf(services)();
    dispatch({type: 'REMOVE_SEARCH_POSTS'});
};

export const removeSearchTerms = (teamId: string, terms: string): ActionOf<'REMOVE_SEARCH_TERM'> => ({
    type: 'REMOVE_SEARCH_TERM',
    data: {teamId, terms},
});
