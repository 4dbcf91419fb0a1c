import {getFirstPostId, holdsPosts} from '@/model/posts/list_items';

/** Rows that are drawn and left out together, the oldest first. */
export interface ListPage {
    key: number;
    items: string[];
}

export const PAGE_SIZE = 5;

/** What an item goes by while it lasts: entries that stand for several posts take in older ones. */
export const keyOf = (item: string): string => (holdsPosts(item) ? getFirstPostId([item]) : item);

const sameItems = (a: string[], b: string[]): boolean =>
    a.length === b.length && a.every((item, index) => item === b[index]);

interface Draft {
    items: string[];
    hasPost: boolean;
    /** The page on which its posts were before. */
    home?: ListPage;
}

function fits({home: ofPage, hasPost, items}: Draft, item: string, home?: ListPage): boolean {
    if (!holdsPosts(item)) {
        return true;
    }
    return hasPost && (home ? home === ofPage : items.length < PAGE_SIZE);
}

/**
 * Cuts a list into pages, the oldest item first. Every row stays on the page where it was, whatever comes and goes around
 * it, and a page in which nothing changed stays the same object. Lines above the oldest post are a page of their own: they
 * go when older posts of the same day come, and a page that the browser holds in its place must not lose its first row.
 */
export function cutIntoPages(items: readonly string[], previous: readonly ListPage[] = []): ListPage[] {
    const homes = new Map(
        previous.flatMap(page => page.items.filter(holdsPosts).map((item): [string, ListPage] => [keyOf(item), page])),
    );
    const drafts: Draft[] = [];
    for (const item of items) {
        const home = homes.get(keyOf(item));
        const draft = drafts.at(-1);
        if (draft && fits(draft, item, home)) {
            draft.items.push(item);
        } else {
            drafts.push({items: [item], hasPost: holdsPosts(item), home});
        }
    }
    const [first] = drafts;
    if (first && !first.hasPost) {
        first.home = previous.find(page => sameItems(page.items, first.items));
    }

    const taken = new Set<ListPage>();
    let lastKey = Math.max(0, ...previous.map(({key}) => key));
    return drafts.map(({items: ofPage, home}) => {
        if (!home || taken.has(home)) {
            lastKey += 1;
            return {key: lastKey, items: ofPage};
        }
        taken.add(home);
        return sameItems(home.items, ofPage) ? home : {key: home.key, items: ofPage};
    });
}
