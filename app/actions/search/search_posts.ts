import {type AsyncAction, callServer, reportFailure} from '@/actions/server_call';
import {analytics} from '@/analytics';
import type {Client} from '@/client/client';
import type {PostSearchResponse} from '@/model/posts/types';
import type {SearchParams} from '@/model/search';
import {perServices} from '@/services';
import {type Action, type ActionOf, batchActions} from '@/store/actions';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getCurrentUserMentionKeys} from '@/store/selectors/users/mention_keys';
import type {Thunk} from '@/store/store';
import {latestOnly} from '@/utils/latest_only';
import {getFoundPostActions} from './found_posts';

/* A search for words and the list of recent mentions store their posts in the same place. */

const SEARCH_PAGE_SIZE = 20;
const CHANNEL_WIDE_MENTIONS = ['@channel', '@all', '@here'];

const latestSearchOf = perServices('latest search', latestOnly);

/** Loads and stores found posts. The answer is ignored if another search has started in the meantime. */
const find =
    (
        request: (client: Client) => Promise<PostSearchResponse>,
        toActions: (found: PostSearchResponse) => Action[],
        batch = 'SEARCH_POST_BATCH',
    ): AsyncAction<PostSearchResponse> =>
    async (dispatch, _getState, services) => {
        const isLatest = latestSearchOf(services)();
        const result = await dispatch(callServer(request, {report: false}));
        if (!result.data) {
            return dispatch(reportFailure(result.error, {onFailure: isLatest() ? 'SEARCH_POSTS_FAILURE' : undefined}));
        }
        const posts = await dispatch(getFoundPostActions(result.data));
        if (isLatest()) {
            dispatch(batchActions([...posts, ...toActions(result.data)], batch));
        }
        return result;
    };

/**
 * Searches the user's channels in a team, or in all teams with an empty id, and the direct and group channels. The
 * first page replaces the posts found before, and later ones are added to them. Adds the search to the recent ones.
 */
export const searchPostsWithParams =
    (
        teamId: string,
        {page = 0, per_page = SEARCH_PAGE_SIZE, ...query}: SearchParams,
    ): AsyncAction<PostSearchResponse> =>
    dispatch => {
        const params = {...query, page, per_page};
        const isGettingMore = page > 0;
        dispatch({type: 'SEARCH_POSTS_REQUEST', isGettingMore});
        return dispatch(
            find(
                client => client.searchPostsWithParams(teamId, params),
                data => [
                    {type: 'RECEIVED_SEARCH_POSTS', data, isGettingMore},
                    {type: 'RECEIVED_SEARCH_TERM', data: {teamId, params, isEnd: data.order.length < per_page}},
                    {type: 'SEARCH_POSTS_SUCCESS'},
                ],
            ),
        );
    };

/** Loads the next page of the latest search in the current team, unless it is complete or being loaded. */
export const getMorePostsForSearch = (): AsyncAction<PostSearchResponse | true> => async (dispatch, getState) => {
    const state = getState();
    const teamId = getCurrentTeamId(state);
    const {current, isSearchingTerm, isSearchGettingMore} = state.entities.search;
    const last = current[teamId];
    if (!last || last.isEnd || isSearchingTerm || isSearchGettingMore) {
        return {data: true};
    }
    return dispatch(searchPostsWithParams(teamId, {...last.params, page: (last.params.page ?? 0) + 1}));
};

/**
 * Searches all teams for messages that mention the user, but not those that mention a whole channel. They replace the
 * posts found before.
 */
export const getRecentMentions = (): AsyncAction<PostSearchResponse> => (dispatch, getState) => {
    const keys = getCurrentUserMentionKeys(getState())
        .map(({key}) => key.trim())
        .filter(key => !CHANNEL_WIDE_MENTIONS.includes(key))
        // Without quotation marks, "Ana Lucía" would find every "Ana".
        .map(key => (key.includes(' ') ? `"${key}"` : key));
    const terms = `${keys.join(' ').trim()} `;
    analytics.trackAPI('api_posts_search_mention');
    return dispatch(
        find(
            client => client.searchPosts('', terms, true),
            data => [{type: 'RECEIVED_SEARCH_POSTS', data}],
            'SEARCH_RECENT_MENTIONS_BATCH',
        ),
    );
};

/** Removes the found posts, recent mentions and saved posts from their lists, and ignores a search that is running. */
export const clearSearch = (): Thunk => (dispatch, _getState, services) => {
    latestSearchOf(services)();
    dispatch({type: 'REMOVE_SEARCH_POSTS'});
};

/** Removes a search from the recent searches, which are stored on this device only. */
export const removeSearchTerms = (teamId: string, terms: string): ActionOf<'REMOVE_SEARCH_TERM'> => ({
    type: 'REMOVE_SEARCH_TERM',
    data: {teamId, terms},
});
