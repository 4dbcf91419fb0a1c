import {dismissKeyboard} from '@platform/keyboard';
import {letTypeAhead} from '@platform/typed_ahead';
import {readVisibleChannel} from '@/actions/channels/mark_channel_read';
import {startLoad} from '@/actions/loads';
import {threadPosts} from '@/actions/posts/loading/load_posts';
import {selectPost} from '@/actions/posts/select_post';
import type {Thunk} from '@/store/store';
import {goToScreen} from '../helpers';
import type {ScreenProps} from '../screens';
import {Navigation} from '../service';

/** Opens a thread with its stored posts, and loads the missing ones. */
export const openThread =
    (rootId: string, channelId: string): Thunk =>
    dispatch => {
        dismissKeyboard();
        dispatch(startLoad(threadPosts(rootId)));
        dispatch(selectPost(rootId));
        letTypeAhead();
        goToScreen('Thread', '', {channelId, rootId});
    };

/**
 * Stores which thread is open after one has closed. Another one can be open below it, or a notification may have opened
 * one during the exit animation. If there is none, marks the channel as read that the thread has covered.
 */
export const selectOpenThread = (): Thunk => dispatch => {
    const screens = Navigation.getState().layers.flatMap(layer => layer.screens);
    const thread = screens.findLast(({name}) => name === 'Thread')?.passProps as ScreenProps['Thread'] | undefined;
    dispatch(selectPost(thread?.rootId ?? ''));
    dispatch(readVisibleChannel());
};
