import {containsPosts, getFirstPostId} from '@/model/posts/list_items';

/** Consecutive items of a list, which are rendered together near the view and replaced by an empty box far from it. */
export interface Stretch<T> {
    /** Unique among all lists. */
    key: number;
    items: T[];
}

/** A few rows, the oldest first. */
export type ListPage = Stretch<string>;
/** A few pages. Far from the view only the boxes of chapters remain, which keeps the number of elements small. */
export type Chapter = Stretch<ListPage>;

export const PAGE_SIZE = 5;
export const CHAPTER_SIZE = 20;

/**
 * Returns a stable key. The id of a combined entry changes when older posts are added to it, its first post doesn't.
 */
export const getItemKey = (item: string): string => (containsPosts(item) ? getFirstPostId([item]) : item);

const sameItems = <T>(a: T[], b: T[]): boolean => a.length === b.length && a.every((item, index) => item === b[index]);

let lastKey = 0;

const createStretch = <T>(items: T[]): Stretch<T> => {
    lastKey += 1;
    return {key: lastKey, items};
};

interface Draft<T> {
    items: T[];
    /** The stretch that contained the first item before. */
    origin?: Stretch<T>;
}

/**
 * Counts the unchanged stretches at the start of a list. Usually that is all but the last, because new items come last.
 */
function countUnchanged<T>(items: readonly T[], previous: ReadonlyArray<Stretch<T>>): number {
    let position = 0;
    const changed = previous.findIndex(stretch => {
        const start = position;
        position += stretch.items.length;
        return !stretch.items.every((item, index) => item === items[start + index]);
    });
    return changed < 0 ? previous.length : changed;
}

/**
 * Cuts a list into stretches. Items that were in one stretch before stay together when others are added or removed, and
 * an unchanged stretch stays the same object.
 */
function cut<T>(
    items: readonly T[],
    previous: ReadonlyArray<Stretch<T>>,
    size: number,
    /** Returns undefined for an item that always belongs to the stretch of the item before it. */
    getId: (item: T) => unknown,
): Array<Stretch<T>> {
    // The last unchanged stretch is cut again, because it may have room for the next items.
    const unchanged = previous.slice(0, Math.max(0, countUnchanged(items, previous) - 1));
    const origins = new Map(
        previous
            .slice(unchanged.length)
            .flatMap(stretch => stretch.items.map((item): [unknown, Stretch<T>] => [getId(item), stretch])),
    );
    origins.delete(undefined);
    const drafts: Array<Draft<T>> = [];
    for (const item of items.slice(unchanged.reduce((sum, stretch) => sum + stretch.items.length, 0))) {
        const id = getId(item);
        const origin = origins.get(id);
        const draft = drafts.at(-1);
        const fits = draft && (origin ? origin === draft.origin : draft.items.length < size);
        if (draft && (id === undefined || fits)) {
            draft.items.push(item);
        } else {
            drafts.push({items: [item], origin});
        }
    }

    const reused = new Set<Stretch<T>>();
    const others = drafts.map(({items: stretchItems, origin}) => {
        if (!origin || reused.has(origin)) {
            return createStretch(stretchItems);
        }
        reused.add(origin);
        return sameItems(origin.items, stretchItems) ? origin : {key: origin.key, items: stretchItems};
    });
    return [...unchanged, ...others];
}

const hasOnlySeparators = ({items}: ListPage): boolean => !items.some(containsPosts);

/**
 * Cuts a list into pages. The oldest item comes first. The separators above the oldest post are a separate page: they
 * are removed when older posts of the same day load, and scroll anchoring fails if a page loses its first row.
 */
export function cutIntoPages(items: readonly string[], previous: readonly ListPage[] = []): ListPage[] {
    const start = items.findIndex(containsPosts);
    const separators = items.slice(0, start < 0 ? items.length : start);
    const separatorPage = previous.slice(0, 1).find(hasOnlySeparators);
    const pages = cut(items.slice(separators.length), previous.slice(separatorPage ? 1 : 0), PAGE_SIZE, item =>
        containsPosts(item) ? getItemKey(item) : undefined,
    );
    if (!separators.length) {
        return pages;
    }
    return [
        separatorPage && sameItems(separatorPage.items, separators) ? separatorPage : createStretch(separators),
        ...pages,
    ];
}

export const cutIntoChapters = (pages: readonly ListPage[], previous: readonly Chapter[] = []): Chapter[] =>
    cut(pages, previous, CHAPTER_SIZE, ({key}) => key);
