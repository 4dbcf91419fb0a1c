/*
 * Shows whether the user follows a thread and, when pressed, dispatches the opposite of the
 * isFollowing it was given.
 */
import {useState} from 'react';
import {setThreadFollow} from '@/actions/threads/follow_thread';
import {Chip} from '@/components/kit/buttons/button';
import {IntlText} from '@/components/text/intl_text';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';
import {preventDoubleTap} from '@/utils/prevent_double_tap';

interface Props {
    threadId: string;
    isFollowing: boolean;
    testID?: string;
}

/** Follows or unfollows a thread. */
export function FollowButton({threadId, isFollowing, testID}: Props) {
    const dispatch = useDispatch();
    const userId = useSelector(getCurrentUserId);
    // The initializer runs once, so the same guarded function serves all renders. The wanted value
    // is an argument because a captured isFollowing would stay that of the first render.
    const [setFollowing] = useState(() =>
        preventDoubleTap((follows: boolean) => dispatch(setThreadFollow(userId, threadId, follows))),
    );
    return (
        <Chip aria-pressed={isFollowing} testID={testID} onPress={() => setFollowing(!isFollowing)}>
            <IntlText id={isFollowing ? 'threads.following' : 'threads.follow'} />
        </Chip>
    );
}
