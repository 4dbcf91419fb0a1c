import {dismissKeyboard} from '@platform/keyboard';
import {getPostThread} from '@/actions/posts/loading/load_posts';
import {selectPost} from '@/actions/posts/select_post';
import type {Thunk} from '@/store/store';
import {goToScreen} from '../helpers';

/** Shows a thread at once, as far as it is stored, while what is missing is fetched. */
export const openThread =
    (rootId: string, channelId: string): Thunk =>
    dispatch => {
        dismissKeyboard();
        dispatch(getPostThread(rootId));
        dispatch(selectPost(rootId));
        goToScreen('Thread', '', {channelId, rootId});
    };
