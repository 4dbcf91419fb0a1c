import {useContext, useEffect, useEffectEvent, useState} from 'react';
import type {Load} from '@/actions/loads';
import {useLoadState} from '@/hooks/use_load';
import {containsPosts} from '@/model/posts/list_items';
import {isPendingPost} from '@/model/posts/posts';
import {announce} from '@/navigation/announcer';
import {ScreenContext} from '@/navigation/screen_context';
import {useSelector, useStore} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';
import {describeNewPost} from './describe_new_post';

/** After an outage, there can be hundreds. */
const MAX_ANNOUNCED = 5;

interface Props {
    /** The newest first. */
    items: readonly string[];
    /** The load of the list. Its items are not announced, because the user has just opened the list. */
    load: Load;
}

/** Returns the items that have arrived last in a loaded list, the oldest first, and at most five. */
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
        setArrived(isLoaded ? items.slice(0, count).filter(isSentPost).slice(0, MAX_ANNOUNCED).toReversed() : []);
    }
    return arrived;
}

/**
 * Lets screen readers read out the messages that `describeNewPost` describes when they arrive while a list is visible.
 * The list itself can't be a live region, as it also renders rows when it opens and is scrolled.
 */
export function PostAnnouncer(props: Props) {
    const {getState} = useStore();
    const {isVisible} = useContext(ScreenContext);
    const arrived = useArrivedItems(props);
    const announceAll = useEffectEvent((ids: readonly string[]) => {
        for (const id of isVisible ? ids : []) {
            const text = describeNewPost(getState(), id);
            if (text) {
                announce(text);
            }
        }
    });
    useEffect(() => announceAll(arrived), [arrived]);
    return null;
}
