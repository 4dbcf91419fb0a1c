/*
 * Fetches the page before the oldest post shown by way of loadForScreen, with a loading flag for
 * each channel that keeps two such loads from overlapping.
 */
import {isPendingPost} from '@/model/posts/posts';
import type {Action} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {loadForScreen} from './load_channel_posts';
import {pageBefore} from './post_pages';

/** Loads older posts than those shown. False when there are no more of them, or none could be had. */
export const increasePostVisibility =
    (channelId: string, oldestPostId?: string): Thunk<Promise<boolean>> =>
    async (dispatch, getState) => {
        const state = getState();
        const isLoading = state.views.channel.loadingPosts[channelId];
        // Nothing is asked for here, so true leaves open whether older posts exist.
        if (!oldestPostId || isLoading || isPendingPost(oldestPostId, getCurrentUserId(state))) {
            return true;
        }
        dispatch({type: 'LOADING_POSTS', channelId, data: true});
        const loaded: Action = {type: 'LOADING_POSTS', channelId, data: false};
        const list = await dispatch(
            loadForScreen(() => ({
                channelId,
                page: pageBefore(channelId, oldestPostId),
                batch: 'BATCH_LOAD_MORE_POSTS',
                records: [loaded],
                tellsOfOlder: true,
            })),
        );
        // A success lowers the flag in the same store update that brings the posts. After a
        // failure that update never came, and a flag left up would block every later call for this
        // channel.
        if (!list) {
            dispatch(loaded);
        }
        return Boolean(list?.prev_post_id);
    };
