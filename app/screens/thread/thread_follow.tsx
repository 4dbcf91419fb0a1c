import {setThreadFollow} from '@/actions/threads/follow_thread';
import {Chip} from '@/components/kit/buttons/button';
import {useText} from '@/i18n/use_text';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';
import {getThread} from '@/store/selectors/threads';

/** The button in the top bar of a thread that follows or unfollows it. */
export function ThreadFollow({rootId}: ScreenProps['ThreadFollow']) {
    const text = useText();
    const dispatch = useDispatch();
    const userId = useSelector(getCurrentUserId);
    const isFollowing = useSelector(state => Boolean(getThread(state, rootId, true)?.is_following));
    return (
        <Chip
            aria-pressed={isFollowing}
            onPress={() => dispatch(setThreadFollow(userId, rootId, !isFollowing))}
            testID="thread.follow"
        >
            {text(isFollowing ? 'threads.following' : 'threads.follow')}
        </Chip>
    );
}
