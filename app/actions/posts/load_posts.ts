import {type AsyncAction, callServer, reportFailure, withRetry} from '@/actions/server_call';
import {UNTIL_HEARD} from '@/actions/undo';
import {Posts} from '@/model/posts/constants';
import type {PostListResponse, PostRecord} from '@/model/posts/types';
import {isMissing} from '@/model/server_error';
import {batchActions} from '@/store/actions';
import {getPost as getStoredPost} from '@/store/selectors/posts/posts';
import {getPostsAdditionalDataBatch} from './post_needs';
import {askFor, type PostPage, pageAround, pageRecords, wholeThread} from './post_pages';
import {postDeleted, receivedPost} from './post_records';

/* Posts that are asked for by themselves. Those of a channel come as it is opened, refreshed and read. */

const load =
    (page: PostPage, batch: string, channelId = ''): AsyncAction<PostListResponse> =>
    async (dispatch, getState, {client}) => {
        const asked = getState();
        const begun = client.now();
        const result = await dispatch(withRetry(askFor(page), UNTIL_HEARD));
        if (!result.data) {
            return dispatch(reportFailure(result.error));
        }
        const records = await dispatch(pageRecords(page, result.data, asked));
        if (channelId && !getState().views.channel.lastGetPosts[channelId]) {
            // Events bring more posts from now on. Should some get lost, this tells since when.
            records.push({
                type: 'RECEIVED_POSTS_FOR_CHANNEL_AT_TIME',
                channelId,
                time: client.getEarliestTime(begun),
            });
        }
        dispatch(batchActions(records, batch));
        return result;
    };

/** A post with so many others on either side of it, and its thread. */
export const getPostsAround = (channelId: string, postId: string, perPage: number = Posts.POST_CHUNK_SIZE / 2) =>
    load(pageAround(channelId, postId, perPage), 'BATCH_GET_POSTS_AROUND', channelId);

/** The post with all replies to it. */
export const getPostThread =
    (rootId: string): AsyncAction<PostListResponse> =>
    async (dispatch, getState) => {
        dispatch({type: 'GET_POST_THREAD_REQUEST'});
        const result = await dispatch(load(wholeThread(rootId), 'BATCH_GET_POSTS_THREAD'));
        const root = getStoredPost(getState(), rootId);
        if (root && isMissing(result.error)) {
            dispatch(postDeleted(root));
        }
        dispatch(
            result.error ? {type: 'GET_POST_THREAD_FAILURE', error: result.error} : {type: 'GET_POST_THREAD_SUCCESS'},
        );
        return result;
    };

export const getPost =
    (postId: string): AsyncAction<PostRecord> =>
    async dispatch => {
        const result = await dispatch(callServer(client => client.getPost(postId)));
        if (result.data) {
            const {data: needed} = await dispatch(getPostsAdditionalDataBatch([result.data]));
            dispatch(batchActions([receivedPost(result.data), ...needed], 'BATCH_GET_POST'));
        }
        return result;
    };
