/*
 * Checks that splitting a list into pages, and pages into groups, keeps what was there before when
 * items are added or removed. Each case splits a changed list against an earlier result and
 * compares keys, which tell whether a page survived, or object identity, which tells whether it
 * was reused as it was.
 */
import {expect, it} from 'vitest';
import {groupPages, splitIntoPages} from './pages';

/** Returns the items of a list. "10-12" stands for three posts. */
const list = (text: string): string[] =>
    text.split(' ').flatMap(part => {
        const [, from, to] = /^(\d+)-(\d+)$/.exec(part) ?? [];
        return from
            ? Array.from({length: Number(to) - Number(from) + 1}, (_, index) => `${Number(from) + index}`)
            : part;
    });

/**
 * Three pages: the date line, 10 to 14, and 15 to 17. The last has room for two more posts, so 18
 * and 19 join it and 20 opens a new page.
 */
const before = splitIntoPages(list('date-1 10-17'));

/** Formats each page as "previous position: items". */
const describe = (items: string) =>
    splitIntoPages(list(items), before).map(({key, items: pageItems}) => {
        const position = before.findIndex(page => page.key === key);
        return `${position < 0 ? 'new' : position + 1}: ${pageItems.join(' ')}`;
    });

it.each([
    ['a new post', 'date-1 10-18', ['1: date-1', '2: 10 11 12 13 14', '3: 15 16 17 18']],
    [
        'more new posts than a page holds',
        'date-1 10-21',
        ['1: date-1', '2: 10 11 12 13 14', '3: 15 16 17 18 19', 'new: 20 21'],
    ],
    [
        'older posts of the same day, which replace its date line',
        'date-0 7-17',
        ['new: date-0', 'new: 7 8 9', '2: 10 11 12 13 14', '3: 15 16 17'],
    ],
    [
        'a date line at the end of a page',
        'date-1 10-14 date-2 15-17',
        ['1: date-1', '2: 10 11 12 13 14 date-2', '3: 15 16 17'],
    ],
    ["a page's first post removed", 'date-1 10-14 16-17', ['1: date-1', '2: 10 11 12 13 14', '3: 16 17']],
    [
        'a post inserted between others',
        'date-1 10-12 late 13-17',
        ['1: date-1', '2: 10 11 12 late 13 14', '3: 15 16 17'],
    ],
])('keeps every row on its page with %s', (_, items, pages) => {
    expect(describe(items)).toEqual(pages);
});

it('returns the same object for an unchanged page', () => {
    const after = splitIntoPages(list('date-1 10-18'), before);
    expect(after.map((page, index) => page === before[index])).toEqual([true, true, false]);
});

it('keeps a combined entry on its page when older posts are added to it', () => {
    // The two items share one page. The added 0 was on no page before, so it gets its own, and the
    // combined entry is recognized by its first post.
    const joined = splitIntoPages(['user-activity-c_b', '1']);
    expect(splitIntoPages(['0', 'user-activity-c_b_a', '1'], joined).at(-1)?.key).toBe(joined[0]?.key);
});

it('returns the same groups when posts are added at both ends', () => {
    // 200 posts make 40 pages, or two full groups. The 60 older posts add 12 pages in a group of
    // their own, and 300 and 301 one more.
    const pages = splitIntoPages(list('100-299'));
    const groups = groupPages(pages);
    const after = groupPages(splitIntoPages(list('40-301'), pages), groups);
    expect(after.map(group => groups.indexOf(group))).toEqual([-1, 0, 1, -1]);
});
