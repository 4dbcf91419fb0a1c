import {deletePost, removePost} from '@/actions/posts/delete_post';
import {tellFailure} from '@/actions/server_call';
import type {PostRecord} from '@/model/posts/types';
import type {Thunk} from '@/store/store';

/** Deletes the post, which leaves the list at once. If the request fails, it comes back and an alert is shown. */
export const deletePostOptimistically =
    (post: PostRecord): Thunk<Promise<void>> =>
    async dispatch => {
        const deleting = dispatch(tellFailure(deletePost(post), 'mobile.post.delete_title'));
        dispatch(removePost(post));
        await deleting;
    };
