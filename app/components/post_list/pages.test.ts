import {expect, it} from 'vitest';
import {cutIntoPages} from './pages';

/** "10-12" stands for three posts. */
const list = (text: string): string[] =>
    text.split(' ').flatMap(part => {
        const [, from, to] = /^(\d+)-(\d+)$/.exec(part) ?? [];
        return from
            ? Array.from({length: Number(to) - Number(from) + 1}, (_, index) => `${Number(from) + index}`)
            : part;
    });

const shape = (items: string, previous?: ReturnType<typeof cutIntoPages>) =>
    cutIntoPages(list(items), previous).map(page => `${page.key}: ${page.items.join(' ')}`);

const before = cutIntoPages(list('date-1 10-24'));

it.each([
    ['a new post', 'date-1 10-25', ['1: date-1 10 11 12 13 14 15 16 17 18', '2: 19 20 21 22 23 24 25']],
    [
        'more new posts than a page holds',
        'date-1 10-30',
        ['1: date-1 10 11 12 13 14 15 16 17 18', '2: 19 20 21 22 23 24 25 26 27 28', '3: 29 30'],
    ],
    [
        'older posts of the same day, which take its line',
        'date-0 7-24',
        ['3: date-0 7 8 9', '1: 10 11 12 13 14 15 16 17 18', '2: 19 20 21 22 23 24'],
    ],
    [
        'a day that ends where a page does',
        'date-1 10-18 date-2 19-24',
        ['1: date-1 10 11 12 13 14 15 16 17 18 date-2', '2: 19 20 21 22 23 24'],
    ],
    ["a page's first post gone", 'date-1 10-18 20-24', ['1: date-1 10 11 12 13 14 15 16 17 18', '2: 20 21 22 23 24']],
    [
        'a post that turns up among the others',
        'date-1 10-15 late 16-24',
        ['1: date-1 10 11 12 13 14 15 late 16 17 18', '2: 19 20 21 22 23 24'],
    ],
])('keeps every row on its page with %s', (_, items, pages) => {
    expect(shape(items, before)).toEqual(pages);
});

it('keeps a page as it is while nothing in it changes', () => {
    const after = cutIntoPages(list('date-1 10-25'), before);
    expect(after[0]).toBe(before[0]);
    expect(after[1]).not.toBe(before[1]);
});

it('keeps an entry for several posts on its page when it takes in older ones', () => {
    const joined = cutIntoPages(['user-activity-c_b', '1']);
    expect(cutIntoPages(['0', 'user-activity-c_b_a', '1'], joined).map(({key}) => key)).toEqual([2, 1]);
});
