import {useEffect, useState, useSyncExternalStore} from 'react';
import {lazyModule} from '@/navigation/lazy_module';

const {preload, subscribe, get} = lazyModule(() => import('@/model/emojis/emoji_table'));

/** Returns the table of system emoji, or undefined if it is not loaded. Doesn't load it. */
export const getEmojiTable = get;

/** Loads the table of system emoji on first use. Undefined while it loads, null if loading failed. */
export function useEmojiTable() {
    const table = useSyncExternalStore(subscribe, get);
    const [hasFailed, setHasFailed] = useState(false);
    useEffect(() => {
        preload().catch(() => setHasFailed(true));
    }, []);
    return table ?? (hasFailed ? null : undefined);
}
