import {type AsyncAction, callServer, requestData} from '@/actions/server_call';
import type {Client} from '@/client/client';
import type {PostListResponse} from '@/model/posts/types';
import {type Action, batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {getFoundPostActions} from './found_posts';

/** Loads a list of posts into the store, with the related data that is needed to show them. */
const loadList =
    (
        name: 'SEARCH_FLAGGED_POSTS' | 'SEARCH_PINNED_POSTS',
        request: (client: Client) => Promise<PostListResponse>,
        toAction: (list: PostListResponse) => Action,
    ): AsyncAction<PostListResponse> =>
    async dispatch => {
        dispatch(requestData(`${name}_REQUEST`));
        const result = await dispatch(callServer(request, {onFailure: `${name}_FAILURE`}));
        if (result.data) {
            const posts = await dispatch(getFoundPostActions(result.data));
            dispatch(batchActions([...posts, toAction(result.data), requestData(`${name}_SUCCESS`)], `${name}_BATCH`));
        }
        return result;
    };

/** Loads the first 60 of the user's saved messages into the store. */
export const getFlaggedPosts = (): AsyncAction<PostListResponse> => (dispatch, getState) => {
    const userId = getCurrentUserId(getState());
    return dispatch(
        loadList(
            'SEARCH_FLAGGED_POSTS',
            client => client.getFlaggedPosts(userId),
            data => ({type: 'RECEIVED_SEARCH_FLAGGED_POSTS', data}),
        ),
    );
};

/** Loads all pinned posts of a channel into the store. */
export const getPinnedPosts = (channelId: string) =>
    loadList(
        'SEARCH_PINNED_POSTS',
        client => client.getPinnedPosts(channelId),
        pinned => ({type: 'RECEIVED_SEARCH_PINNED_POSTS', data: {channelId, pinned}}),
    );
