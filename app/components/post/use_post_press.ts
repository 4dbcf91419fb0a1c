import {dismissKeyboard} from '@platform/keyboard';
import {removePost} from '@/actions/posts/delete_post';
import {showPermalink} from '@/actions/posts/permalink';
import type {PressOptions} from '@/hooks/use_press';
import {useSinglePress} from '@/hooks/use_single_press';
import {goToThread} from '@/model/events';
import {type PostListLocation, PostListLocations} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import {showModalOverCurrentContext} from '@/navigation/helpers';
import {useStore} from '@/store/react';
import {canDeleteListedPost} from '@/store/selectors/posts/post_permissions';
import {hasOptions, tapOn} from './post_presses';

const LONG_PRESS = 200;

interface PressedPost {
    post: PostRecord;
    location?: PostListLocation;
    showAddReaction: boolean;
}

/** What a tap on a post, and a press that is held, lead to. */
export function usePostPress({post, location, showAddReaction}: PressedPost): PressOptions {
    const {dispatch, getState} = useStore();
    const once = useSinglePress();
    return {
        delayLongPress: LONG_PRESS,
        onPress: () =>
            once(() => {
                if (location === PostListLocations.THREAD) {
                    dismissKeyboard();
                }
                const deeds = {
                    openPermalink: () => dispatch(showPermalink('', post.id)),
                    openThread: () => goToThread(post),
                    remove: () => dispatch(removePost(post)),
                };
                const deed = tapOn(post, location);
                if (deed) {
                    deeds[deed]();
                }
            }),
        onLongPress: () => {
            if (hasOptions(post, canDeleteListedPost(getState(), post))) {
                dismissKeyboard();
                showModalOverCurrentContext('PostOptions', {location, post, showAddReaction});
            }
        },
    };
}
