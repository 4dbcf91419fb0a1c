/*
 * Turns taps and long presses on a post into store actions, navigation or a modal. Which posts
 * react is decided by `getTapAction` and `hasOptions`; the handlers ask them at the moment of the
 * press and carry out the answer.
 */
import {dismissKeyboard} from '@platform/keyboard';
import {showPermalink} from '@/actions/links/permalink';
import {removePost} from '@/actions/posts/delete_post';
import type {PressOptions} from '@/hooks/use_press';
import {goToThread} from '@/model/events';
import {type PostListLocation, PostListLocations} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import {showModalOverCurrentContext} from '@/navigation/helpers';
import {useStore} from '@/store/react';
import {canDeleteListedPost} from '@/store/selectors/posts/post_permissions';
import {getTapAction, hasOptions} from './post_presses';

const LONG_PRESS_MS = 200;

interface PressedPost {
    post: PostRecord;
    location?: PostListLocation;
    showAddReaction: boolean;
}

/**
 * Returns the press handlers of a post: a tap runs the action of `getTapAction`, a long press opens the post's options
 * if there are any.
 */
export function usePostPress({post, location, showAddReaction}: PressedPost): PressOptions {
    const {dispatch, getState} = useStore();
    return {
        delayLongPress: LONG_PRESS_MS,
        onPress: () => {
            // This comes before the choice of an action, because an ordinary message in a thread
            // has none, and a tap on it still has to close the keyboard.
            if (location === PostListLocations.THREAD) {
                dismissKeyboard();
            }
            // The keys must match the names that `getTapAction` returns, as its result is used to
            // look up the function.
            const actions = {
                openPermalink: () => dispatch(showPermalink('', post.id)),
                openThread: () => goToThread(post),
                remove: () => dispatch(removePost(post)),
            };
            const action = getTapAction(post, location);
            if (action) {
                actions[action]();
            }
        },
        onLongPress: () => {
            // The permission is worked out from the state at the time of the press, not from what
            // it was when the row rendered.
            if (hasOptions(post, canDeleteListedPost(getState(), post))) {
                dismissKeyboard();
                showModalOverCurrentContext('PostOptions', {location, post, showAddReaction});
            }
        },
    };
}
