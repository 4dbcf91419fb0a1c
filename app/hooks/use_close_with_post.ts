import {useEffect, useEffectEvent, useState} from 'react';
import {useSelector, useStore} from '@/store/react';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getPost, isPostDeleted} from '@/store/selectors/posts/posts';

/**
 * Calls `close` when the post that a screen shows a part of is deleted, or when the user loses its channel. Not when the
 * store drops the post in the background to save memory.
 */
export function useCloseWithPost(postId = '', close: () => void): void {
    const {getState} = useStore();
    const [post] = useState(() => getPost(getState(), postId));
    const isDeleted = useSelector(state => isPostDeleted(state, postId) || isPostDeleted(state, post?.root_id ?? ''));
    const isMember = useSelector(state => getMyChannelMember(state, post?.channel_id ?? '') !== undefined);
    const [wasMember] = useState(isMember);
    const isGone = isDeleted || (wasMember && !isMember);
    const closeScreen = useEffectEvent(close);
    useEffect(() => {
        if (isGone) {
            closeScreen();
        }
    }, [isGone]);
}
