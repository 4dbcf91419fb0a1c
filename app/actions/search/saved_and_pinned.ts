import {type AsyncAction, serverCall} from '@/actions/frame';
import type {Client} from '@/client/client';
import type {PostListResponse} from '@/model/posts/types';
import {type Action, batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {foundPostRecords} from './found_posts';

const loadList =
    (
        call: (client: Client) => Promise<PostListResponse>,
        recordOf: (list: PostListResponse) => Action,
    ): AsyncAction<PostListResponse> =>
    async dispatch => {
        const result = await dispatch(serverCall(call));
        if (result.data) {
            const found = await dispatch(foundPostRecords(result.data));
            dispatch(batchActions([...found, recordOf(result.data)]));
        }
        return result;
    };

export const getFlaggedPosts = (): AsyncAction<PostListResponse> => (dispatch, getState) => {
    const userId = getCurrentUserId(getState());
    return dispatch(
        loadList(
            client => client.getFlaggedPosts(userId),
            data => ({type: 'RECEIVED_SEARCH_FLAGGED_POSTS', data}),
        ),
    );
};

export const getPinnedPosts = (channelId: string) =>
    loadList(
        client => client.getPinnedPosts(channelId),
        pinned => ({type: 'RECEIVED_SEARCH_PINNED_POSTS', data: {channelId, pinned}}),
    );
