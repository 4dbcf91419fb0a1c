import {containsPosts, getFirstPostId} from '@/model/posts/list_items';

/** What follows one upon another in a list, and is drawn and left out together. */
export interface Stretch<T> {
    /** No other stretch of any list has it. */
    key: number;
    items: T[];
}

/** Rows, the oldest first. */
export type ListPage = Stretch<string>;
/** Pages. Far from the view only chapters are left: each frame looks at all that is there. */
export type Chapter = Stretch<ListPage>;

export const PAGE_SIZE = 5;
export const CHAPTER_SIZE = 20;

/** What an item goes by while it lasts: entries that stand for several posts take in older ones. */
export const keyOf = (item: string): string => (containsPosts(item) ? getFirstPostId([item]) : item);

const sameItems = <T>(a: T[], b: T[]): boolean => a.length === b.length && a.every((item, index) => item === b[index]);

let lastKey = 0;

const stretchOf = <T>(items: T[]): Stretch<T> => {
    lastKey += 1;
    return {key: lastKey, items};
};

interface Draft<T> {
    items: T[];
    /** Where the first item was before. */
    home?: Stretch<T>;
}

/** How many stretches a list begins with as it did before. As a rule, what is new comes last. */
function countUnchanged<T>(items: readonly T[], previous: ReadonlyArray<Stretch<T>>): number {
    let place = 0;
    const changed = previous.findIndex(stretch => {
        const start = place;
        place += stretch.items.length;
        return !stretch.items.every((item, index) => item === items[start + index]);
    });
    return changed < 0 ? previous.length : changed;
}

/**
 * Cuts a list anew. Every item stays with those it was with, whatever comes and goes around it, and a stretch in which
 * nothing changed stays the same object.
 */
function cut<T>(
    items: readonly T[],
    previous: ReadonlyArray<Stretch<T>>,
    size: number,
    /** Nothing for an item that goes with the one before it. */
    idOf: (item: T) => unknown,
): Array<Stretch<T>> {
    // The last of them may take in what comes next.
    const unchanged = previous.slice(0, Math.max(0, countUnchanged(items, previous) - 1));
    const homes = new Map(
        previous
            .slice(unchanged.length)
            .flatMap(stretch => stretch.items.map((item): [unknown, Stretch<T>] => [idOf(item), stretch])),
    );
    homes.delete(undefined);
    const drafts: Array<Draft<T>> = [];
    for (const item of items.slice(unchanged.reduce((sum, stretch) => sum + stretch.items.length, 0))) {
        const id = idOf(item);
        const home = homes.get(id);
        const draft = drafts.at(-1);
        const fits = draft && (home ? home === draft.home : draft.items.length < size);
        if (draft && (id === undefined || fits)) {
            draft.items.push(item);
        } else {
            drafts.push({items: [item], home});
        }
    }

    const taken = new Set<Stretch<T>>();
    const others = drafts.map(({items: ofStretch, home}) => {
        if (!home || taken.has(home)) {
            return stretchOf(ofStretch);
        }
        taken.add(home);
        return sameItems(home.items, ofStretch) ? home : {key: home.key, items: ofStretch};
    });
    return [...unchanged, ...others];
}

const isOfLines = ({items}: ListPage): boolean => !items.some(containsPosts);

/**
 * The oldest item comes first. Lines above the oldest post are a page of their own: they go when older posts of the same
 * day come, and a page that the browser holds in its place must not lose its first row.
 */
export function cutIntoPages(items: readonly string[], previous: readonly ListPage[] = []): ListPage[] {
    const start = items.findIndex(containsPosts);
    const lines = items.slice(0, start < 0 ? items.length : start);
    const ofLines = previous.slice(0, 1).find(isOfLines);
    const pages = cut(items.slice(lines.length), previous.slice(ofLines ? 1 : 0), PAGE_SIZE, item =>
        containsPosts(item) ? keyOf(item) : undefined,
    );
    if (!lines.length) {
        return pages;
    }
    return [ofLines && sameItems(ofLines.items, lines) ? ofLines : stretchOf(lines), ...pages];
}

export const cutIntoChapters = (pages: readonly ListPage[], previous: readonly Chapter[] = []): Chapter[] =>
    cut(pages, previous, CHAPTER_SIZE, ({key}) => key);
