import {useEffect, useState, useSyncExternalStore} from 'react';
import {late} from '@/navigation/late';

const {prepare, listen, read} = late(() => import('@/model/emojis/emoji_table'));

/** The system's emoji, if they have been fetched. */
export const getEmojiTable = read;

/** The system's emoji, fetched when they are first drawn. Undefined until they have come, null when they can't be had. */
export function useEmojiTable() {
    const table = useSyncExternalStore(listen, read);
    const [isLost, setLost] = useState(false);
    useEffect(() => {
        prepare().catch(() => setLost(true));
    }, []);
    return table ?? (isLost ? null : undefined);
}
