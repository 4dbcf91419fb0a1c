/*
 * Asks whether a post should be deleted, and deletes it. The two steps are independent:
 * `deleteForGood` doesn't ask by itself, so a caller has to await `confirmDeletion` first and go
 * on only if it gives true.
 */
import {deletePost, removePost} from '@/actions/posts/delete_post';
import {alertErrorWithFallback} from '@/alerts/alerts';
import type {FormatText} from '@/i18n/use_text';
import type {PostRecord} from '@/model/posts/types';
import {Alert} from '@/navigation/alert';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';

export const confirmDeletion = (text: FormatText): Promise<boolean> =>
    new Promise(resolve =>
        Alert.alert(text('mobile.post.delete_title'), text('mobile.post.delete_question'), [
            {text: text('mobile.post.cancel'), style: 'cancel', onPress: () => resolve(false)},
            {text: text('post_info.del'), style: 'destructive', onPress: () => resolve(true)},
        ]),
    );

/** The post leaves the list at once. When the server refuses, it comes back, and the user hears of it. */
export const deleteForGood =
    (post: PostRecord): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        // The request is started but not awaited yet, so the removal on the next line doesn't wait
        // for the server. The failure arrives as `error` in the result.
        const deleting = dispatch(deletePost(post));
        dispatch(removePost(post));
        const {error} = await deleting;
        if (error) {
            alertErrorWithFallback(getFormatText(getState()), error, 'terms_of_service.api_error');
        }
    };
