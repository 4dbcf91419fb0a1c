import {FollowButton} from '@/components/post/follow_button';
import type {ScreenProps} from '@/navigation/screens';
import {useSelector} from '@/store/react';
import {getThread} from '@/store/selectors/threads';

/** The button in the top bar of a thread that follows or unfollows it. */
export function ThreadFollow({rootId}: ScreenProps['ThreadFollow']) {
    const isFollowing = useSelector(state => Boolean(getThread(state, rootId, true)?.is_following));
    return <FollowButton threadId={rootId} isFollowing={isFollowing} testID="thread.follow" />;
}
