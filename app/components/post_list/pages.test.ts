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

const before = cutIntoPages(list('date-1 10-17'));

it.each([
    ['a new post', 'date-1 10-18', ['1: date-1', '2: 10 11 12 13 14', '3: 15 16 17 18']],
    [
        'more new posts than a page holds',
        'date-1 10-21',
        ['1: date-1', '2: 10 11 12 13 14', '3: 15 16 17 18 19', '4: 20 21'],
    ],
    [
        'older posts of the same day, which take its line',
        'date-0 7-17',
        ['4: date-0', '5: 7 8 9', '2: 10 11 12 13 14', '3: 15 16 17'],
    ],
    [
        'a day that ends where a page does',
        'date-1 10-14 date-2 15-17',
        ['1: date-1', '2: 10 11 12 13 14 date-2', '3: 15 16 17'],
    ],
    ["a page's first post gone", 'date-1 10-14 16-17', ['1: date-1', '2: 10 11 12 13 14', '3: 16 17']],
    [
        'a post that turns up among the others',
        'date-1 10-12 late 13-17',
        ['1: date-1', '2: 10 11 12 late 13 14', '3: 15 16 17'],
    ],
])('keeps every row on its page with %s', (_, items, pages) => {
    expect(shape(items, before)).toEqual(pages);
});

it('keeps a page as it is while nothing in it changes', () => {
    const after = cutIntoPages(list('date-1 10-18'), before);
    expect(after.map((page, index) => page === before[index])).toEqual([true, true, false]);
});

it('keeps an entry for several posts on its page when it takes in older ones', () => {
    const joined = cutIntoPages(['user-activity-c_b', '1']);
    expect(cutIntoPages(['0', 'user-activity-c_b_a', '1'], joined).map(({key}) => key)).toEqual([2, 1]);
});
