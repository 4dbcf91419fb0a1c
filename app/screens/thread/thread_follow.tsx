import {useDispatch, useSelector} from 'react-redux';
import {setThreadFollow} from '@/actions/threads/threads';
import {Chip} from '@/components/kit/buttons/button';
import {useSinglePress} from '@/hooks/use_single_press';
import {useText} from '@/i18n/use_text';
import type {ScreenProps} from '@/navigation/screens';
import {getCurrentUserId} from '@/store/selectors/current';
import {getThread} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {AppDispatch} from '@/store/store';

/** Stands in the bar of a thread, and tells whether the user hears of new replies. */
export function ThreadFollow({rootId}: ScreenProps['ThreadFollow']) {
    const text = useText();
    const press = useSinglePress();
    const dispatch = useDispatch<AppDispatch>();
    const userId = useSelector(getCurrentUserId);
    const isFollowing = useSelector((state: GlobalState) => Boolean(getThread(state, rootId, true)?.is_following));
    return (
        <Chip
            aria-pressed={isFollowing}
            onPress={() => press(() => dispatch(setThreadFollow(userId, rootId, !isFollowing)))}
            testID="thread.follow"
        >
            {text(isFollowing ? 'threads.following' : 'threads.follow')}
        </Chip>
    );
}
