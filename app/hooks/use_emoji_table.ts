import {useEffect, useState, useSyncExternalStore} from 'react';
import {lazyModule} from '@/navigation/lazy_module';

const {preload, subscribe, get} = lazyModule(() => import('@/model/emojis/emoji_table'));

/** The system's emoji, if they have been fetched. */
export const getEmojiTable = get;

/** The system's emoji, fetched when they are first drawn. Undefined until they have come, null when they can't be had. */
export function useEmojiTable() {
    const table = useSyncExternalStore(subscribe, get);
    const [isLost, setLost] = useState(false);
    useEffect(() => {
        preload().catch(() => setLost(true));
    }, []);
    return table ?? (isLost ? null : undefined);
}
