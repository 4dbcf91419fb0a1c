import {signal} from '@/utils/emitter';

interface Entry<T> {
    key: number;
    item: T;
}

/** A queue of items of which only the first is shown. */
export function createQueue<T>() {
    let entries: ReadonlyArray<Entry<T>> = [];
    let keys = 0;
    const changed = signal();
    return {
        subscribe: changed.listen,
        first: (): Entry<T> | undefined => entries[0],
        add(item: T) {
            keys += 1;
            entries = [...entries, {key: keys, item}];
            changed.notify();
        },
        removeFirst() {
            entries = entries.slice(1);
            changed.notify();
        },
        /** Removes the entries for which the condition holds, and returns their items. */
        remove(condition: (entry: Entry<T>) => boolean): T[] {
            const removed = entries.filter(condition);
            entries = entries.filter(entry => !removed.includes(entry));
            changed.notify();
            return removed.map(({item}) => item);
        },
    };
}
