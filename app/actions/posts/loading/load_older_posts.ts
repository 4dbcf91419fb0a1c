import type {Load} from '@/actions/loads';
import type {AsyncAction} from '@/actions/server_call';
import {isPendingPost} from '@/model/posts/posts';
import {getCurrentUserId} from '@/store/selectors/current';
import {loadForChannelScreen} from './load_channel_posts';
import {pageBefore} from './post_requests';

const loadOlderPosts =
    (channelId: string, oldestPostId: string): AsyncAction<boolean> =>
    async (dispatch, getState) => {
        if (isPendingPost(oldestPostId, getCurrentUserId(getState()))) {
            return {data: true};
        }
        dispatch({type: 'LOADING_POSTS', channelId, data: true});
        const {data, error} = await dispatch(
            loadForChannelScreen(() => pageBefore(channelId, oldestPostId), {
                batch: 'BATCH_LOAD_MORE_POSTS',
                endActions: [{type: 'LOADING_POSTS', channelId, data: false}],
            }),
        );
        return data ? {data: Boolean(data.prev_post_id)} : {error};
    };

/**
 * Loads the posts before the oldest one that is shown, unless there is none or that is running already. The result
 * tells whether there may be more of them.
 */
export const increasePostVisibility =
    (channelId: string, oldestPostId?: string): AsyncAction<boolean> =>
    async (dispatch, getState) =>
        !oldestPostId || getState().views.channel.loadingPosts[channelId]
            ? {data: true}
            : dispatch(loadOlderPosts(channelId, oldestPostId));

/** Describes the load of the posts before the oldest one that is shown. Use it with `useLoad`. */
export const olderPosts = (channelId: string, oldestPostId: string): Load => ({
    key: `posts before ${oldestPostId}`,
    run: loadOlderPosts(channelId, oldestPostId),
});
