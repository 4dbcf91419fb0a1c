import {useContext, useEffect, useEffectEvent, useRef, useState} from 'react';
import type {Load} from '@/actions/loads';
import {useLoadState} from '@/hooks/use_load';
import {useText} from '@/i18n/use_text';
import {containsPosts} from '@/model/posts/list_items';
import {isPendingPost} from '@/model/posts/posts';
import {announce} from '@/navigation/announcer';
import {ScreenContext} from '@/navigation/screen_context';
import {useSelector, useStore} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';
import {getPost} from '@/store/selectors/posts/posts';
import {describeNewPost, isNews} from './describe_new_post';

/** The number of messages that are read out in a period. Forty at once would take minutes. */
const MAX_ANNOUNCED = 5;
/** About as long as it takes to read them out. */
const PERIOD_MS = 10_000;

interface Props {
    /** The newest first. */
    items: readonly string[];
    /** The load of the list. Its items are not announced, because the user has just opened the list. */
    load: Load;
}

/** Returns the items that have arrived last in a loaded list, the oldest first. */
export function useArrivedItems({items, load}: Props): readonly string[] {
    const isLoaded = useLoadState(load).status === 'ready';
    const userId = useSelector(getCurrentUserId);
    // Unsent posts stay below those that arrive.
    const isSentPost = (item: string) => containsPosts(item) && !isPendingPost(item, userId);
    const newestSent = items.find(isSentPost);
    const [newest, setNewest] = useState(newestSent);
    const [arrived, setArrived] = useState<readonly string[]>([]);
    if (newestSent !== undefined && newestSent !== newest) {
        // Everything is new in a list that was empty.
        const count = newest === undefined ? items.length : Math.max(0, items.indexOf(newest));
        setNewest(newestSent);
        setArrived(isLoaded ? items.slice(0, count).filter(isSentPost).toReversed() : []);
    }
    return arrived;
}

/**
 * Lets screen readers read out the messages that arrive while a list is visible. Of many, they read the first ones, and then
 * how many have followed. The list itself can't be a live region, as it also renders rows when it opens and is scrolled.
 */
export function PostAnnouncer(props: Props) {
    const text = useText();
    const {getState} = useStore();
    const {isVisible} = useContext(ScreenContext);
    const arrived = useArrivedItems(props);
    const countInPeriod = useRef(0);
    const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
    const endPeriod = useEffectEvent(() => {
        const count = countInPeriod.current - MAX_ANNOUNCED;
        countInPeriod.current = 0;
        if (isVisible && count > 0) {
            announce(text('mobile.more_messages_button.text', {count, isInitialMessage: false}));
        }
    });
    const announceAll = useEffectEvent((ids: readonly string[]) => {
        const state = getState();
        const posts = isVisible ? ids.flatMap(id => getPost(state, id) ?? []) : [];
        for (const post of posts.filter(each => isNews(state, each))) {
            if (countInPeriod.current === 0) {
                timer.current = setTimeout(() => endPeriod(), PERIOD_MS);
            }
            countInPeriod.current += 1;
            if (countInPeriod.current <= MAX_ANNOUNCED) {
                announce(describeNewPost(state, post));
            }
        }
    });
    useEffect(() => announceAll(arrived), [arrived]);
    useEffect(() => () => clearTimeout(timer.current), []);
    return null;
}
