import {dismissKeyboard} from '@platform/keyboard';
import {startLoad} from '@/actions/loads';
import {threadPosts} from '@/actions/posts/loading/load_posts';
import {selectPost} from '@/actions/posts/select_post';
import type {Thunk} from '@/store/store';
import {goToScreen} from '../helpers';

/** Opens a thread with its stored posts, and loads the missing ones. */
export const openThread =
    (rootId: string, channelId: string): Thunk =>
    dispatch => {
        dismissKeyboard();
        dispatch(startLoad(threadPosts(rootId)));
        dispatch(selectPost(rootId));
        goToScreen('Thread', '', {channelId, rootId});
    };
