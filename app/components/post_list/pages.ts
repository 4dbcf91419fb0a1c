import {containsPosts, getFirstPostId} from '@/model/posts/list_items';

/** Consecutive items of a list, which are rendered together near the view and replaced by an empty box far from it. */
export interface Chunk<T> {
    /** Unique among all lists. */
    key: number;
    items: T[];
}

/** A few rows, the oldest first. */
export type ListPage = Chunk<string>;
/**
 * A few pages. Far from the view, a group is a single empty box, so that scrolling through thousands of posts is fast.
 */
export type PageGroup = Chunk<ListPage>;

/** The number of items that fill a page. It may have more, because separators stay with the post before them. */
export const PAGE_SIZE = 5;
/** The number of pages in a full group. */
export const GROUP_SIZE = 20;

/**
 * Returns a stable React key for an item. The id of a combined entry changes when older posts are added to it, its
 * first post doesn't.
 */
export const getItemKey = (item: string): string => (containsPosts(item) ? getFirstPostId([item]) : item);

const sameItems = <T>(a: T[], b: T[]): boolean => a.length === b.length && a.every((item, index) => item === b[index]);

let lastKey = 0;

const createChunk = <T>(items: T[]): Chunk<T> => {
    lastKey += 1;
    return {key: lastKey, items};
};

interface Draft<T> {
    items: T[];
    /** The chunk that contained the first item before. */
    origin?: Chunk<T>;
}

/**
 * Counts the unchanged chunks at the start of a list. Usually that is all but the last, because new items come last.
 */
function countUnchanged<T>(items: readonly T[], previous: ReadonlyArray<Chunk<T>>): number {
    let position = 0;
    const changed = previous.findIndex(chunk => {
        const start = position;
        position += chunk.items.length;
        return !chunk.items.every((item, index) => item === items[start + index]);
    });
    return changed < 0 ? previous.length : changed;
}

/**
 * Splits a list into chunks. Items that were in one chunk before stay together when others are added or removed, and
 * an unchanged chunk stays the same object.
 */
function split<T>(
    items: readonly T[],
    previous: ReadonlyArray<Chunk<T>>,
    size: number,
    /** Returns undefined for an item that always belongs to the chunk of the item before it. */
    getId: (item: T) => unknown,
): Array<Chunk<T>> {
    // The last unchanged chunk is split again, because it may have room for the next items.
    const unchanged = previous.slice(0, Math.max(0, countUnchanged(items, previous) - 1));
    const origins = new Map(
        previous
            .slice(unchanged.length)
            .flatMap(chunk => chunk.items.map((item): [unknown, Chunk<T>] => [getId(item), chunk])),
    );
    origins.delete(undefined);
    const drafts: Array<Draft<T>> = [];
    for (const item of items.slice(unchanged.reduce((sum, chunk) => sum + chunk.items.length, 0))) {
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

    const reused = new Set<Chunk<T>>();
    const others = drafts.map(({items: chunkItems, origin}) => {
        if (!origin || reused.has(origin)) {
            return createChunk(chunkItems);
        }
        reused.add(origin);
        return sameItems(origin.items, chunkItems) ? origin : {key: origin.key, items: chunkItems};
    });
    return [...unchanged, ...others];
}

const hasOnlySeparators = ({items}: ListPage): boolean => !items.some(containsPosts);

/**
 * Splits a list, the oldest item first, into pages. The `previous` pages that did not change are reused. The separators
 * above the oldest post are a separate page: they are removed when older posts of the same day load, and scroll
 * anchoring fails if a page loses its first row.
 */
export function splitIntoPages(items: readonly string[], previous: readonly ListPage[] = []): ListPage[] {
    const start = items.findIndex(containsPosts);
    const separators = items.slice(0, start < 0 ? items.length : start);
    const separatorPage = previous.slice(0, 1).find(hasOnlySeparators);
    const pages = split(items.slice(separators.length), previous.slice(separatorPage ? 1 : 0), PAGE_SIZE, item =>
        containsPosts(item) ? getItemKey(item) : undefined,
    );
    if (!separators.length) {
        return pages;
    }
    return [
        separatorPage && sameItems(separatorPage.items, separators) ? separatorPage : createChunk(separators),
        ...pages,
    ];
}

/** Splits pages into groups. The `previous` groups that did not change are reused. */
export const groupPages = (pages: readonly ListPage[], previous: readonly PageGroup[] = []): PageGroup[] =>
    split(pages, previous, GROUP_SIZE, ({key}) => key);
