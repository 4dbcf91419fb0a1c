import type {Load} from '@/actions/loads';
import type {AsyncAction} from '@/actions/server_call';
import {findPosts, isOnServer, isPendingPost} from '@/model/posts/posts';
import {getCurrentUserId} from '@/store/selectors/current';
import {getAllPosts, getPostIdsInChannel} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import {loadForChannelScreen} from './load_channel_posts';
import {pageBefore} from './post_requests';

/** Returns the post itself or, if it was deleted, the next newer one: the server refuses pages before deleted posts. */
function findStart(state: GlobalState, channelId: string, postId: string): string {
    const ids = getPostIdsInChannel(state, channelId) ?? [];
    const sameOrNewer = findPosts(getAllPosts(state), ids.slice(0, ids.indexOf(postId) + 1));
    return sameOrNewer.findLast(isOnServer)?.id ?? postId;
}

export const loadOlderPosts =
    (channelId: string, oldestPostId: string): AsyncAction<boolean> =>
    async (dispatch, getState) => {
        if (isPendingPost(oldestPostId, getCurrentUserId(getState()))) {
            return {data: true};
        }
        dispatch({type: 'LOADING_POSTS', channelId, data: true});
        const {data, error} = await dispatch(
            loadForChannelScreen(state => pageBefore(channelId, findStart(state, channelId, oldestPostId)), {
                batch: 'BATCH_LOAD_MORE_POSTS',
                endActions: [{type: 'LOADING_POSTS', channelId, data: false}],
                isOlder: true,
            }),
        );
        return data ? {data: Boolean(data.prev_post_id)} : {error};
    };

/** Describes the load of the posts before the oldest one that is shown. Use it with `useLoad`. */
export const olderPosts = (channelId: string, oldestPostId: string): Load => ({
    key: `posts before ${oldestPostId}`,
    run: loadOlderPosts(channelId, oldestPostId),
});
