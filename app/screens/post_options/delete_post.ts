import {deletePost, removePost} from '@/actions/posts/delete_post';
import {alertErrorWithFallback} from '@/alerts/alerts';
import type {PostRecord} from '@/model/posts/types';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';

/** Deletes the post, which leaves the list at once. If the request fails, it comes back and an alert is shown. */
export const deletePostOptimistically =
    (post: PostRecord): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const deleting = dispatch(deletePost(post));
        dispatch(removePost(post));
        const {error} = await deleting;
        if (error) {
            alertErrorWithFallback(getFormatText(getState()), error, 'terms_of_service.api_error');
        }
    };
