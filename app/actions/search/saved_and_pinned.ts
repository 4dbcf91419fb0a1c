import {type AsyncAction, callServer, requestData} from '@/actions/server_call';
import type {Client} from '@/client/client';
import type {PostListResponse} from '@/model/posts/types';
import {type Action, batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {foundPostRecords} from './found_posts';

const loadList =
    (
        request: 'SEARCH_FLAGGED_POSTS' | 'SEARCH_PINNED_POSTS',
        call: (client: Client) => Promise<PostListResponse>,
        recordOf: (list: PostListResponse) => Action,
    ): AsyncAction<PostListResponse> =>
    async dispatch => {
        dispatch(requestData(`${request}_REQUEST`));
        const result = await dispatch(callServer(call, {onFailure: `${request}_FAILURE`}));
        if (result.data) {
            const found = await dispatch(foundPostRecords(result.data));
            dispatch(batchActions([...found, recordOf(result.data), requestData(`${request}_SUCCESS`)]));
        }
        return result;
    };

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

export const getPinnedPosts = (channelId: string) =>
    loadList(
        'SEARCH_PINNED_POSTS',
        client => client.getPinnedPosts(channelId),
        pinned => ({type: 'RECEIVED_SEARCH_PINNED_POSTS', data: {channelId, pinned}}),
    );
