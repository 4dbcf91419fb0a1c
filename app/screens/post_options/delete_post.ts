import {deletePost, removePost} from '@/actions/posts/delete_post';
import type {PostRecord} from '@/model/posts/types';
import type {Thunk} from '@/store/store';

/** Deletes the post, which leaves the list at once. If the request fails, it comes back and an alert is shown. */
export const deletePostOptimistically =
    (post: PostRecord): Thunk<Promise<void>> =>
    async (dispatch, _getState, {tell}) => {
        const deleting = dispatch(deletePost(post));
        dispatch(removePost(post));
        const {error} = await deleting;
        if (error) {
            tell({text: 'mobile.failed_network_action.title', error});
        }
    };
