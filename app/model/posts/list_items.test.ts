/*
 * Checks how posts become the text items of a list and how those items are read back.
 * `addSeparators` turns posts into ids and lines, `combineUserActivity` merges runs of ids, and
 * the other helpers find lines, ids and dates in the result. Items are newest first throughout, so
 * a line stands after the posts it is shown above, and expected texts read from the bottom of the
 * screen up.
 */
import {expect, it} from 'vitest';
import {
    addSeparators,
    combineUserActivity,
    findNewMessagesLine,
    getDateForDateLine,
    getFirstPostId,
    isDateLine,
    type ListReader,
    messageCount,
} from './list_items';
import type {PostRecord} from './types';

const DAY = 86_400_000;
/**
 * Noon in the zone of the device, which `reader` uses too as it sets no `timezone`. Hours 0 to 3
 * thus share a day, 30 is on the next day and 49 on the one after.
 */
const NOON = new Date(2026, 5, 10, 12).getTime();

const reader: ListReader = {
    userId: 'me',
    username: 'ann',
    showJoinLeave: true,
    showAddPrompts: false,
    lastViewedAt: 0,
};

/** The id of a post is the number of hours after noon. The newest is first. */
const posts = (...list: Array<[hours: number, fields?: Partial<PostRecord>]>) =>
    list.map(
        ([hours, fields]) =>
            ({
                id: `${hours}`,
                user_id: 'bob',
                create_at: NOON + hours * 3_600_000,
                type: '',
                props: {},
                ...fields,
            }) as PostRecord,
    );

const mine = {user_id: 'me'};
const joined = (username: string) => ({type: 'system_join_channel', props: {username}});

// Columns are the title, the posts, the changes to `reader` and the expected items. A
// `lastViewedAt` of 0 turns the new-messages line off, so the rows that test it set noon.
it.each<[string, PostRecord[], Partial<ListReader>, string]>([
    ['a date line for each day with posts', posts([49], [2], [1]), {}, '49 day 2 1 day'],
    ["no line for the user's own new posts", posts([2, mine], [1, mine]), {lastViewedAt: NOON}, '2 1 day'],
    [
        'the new-messages line before the first new post of another user',
        posts([3], [2], [1, mine]),
        {lastViewedAt: NOON},
        '3 2 new 1 day',
    ],
    [
        "the new-messages line before a post of the user's webhook",
        posts([2, {...mine, props: {from_webhook: 'true'}}], [1, mine]),
        {lastViewedAt: NOON},
        '2 new 1 day',
    ],
    ['a post with exactly the time of the last view as read', posts([1], [0]), {lastViewedAt: NOON}, '1 new 0 day'],
    ['the new-messages line below the date line', posts([30], [0]), {lastViewedAt: NOON}, '30 new day 0 day'],
    [
        'only join and leave messages about the user',
        posts([2, joined('bob')], [1, joined('ann')]),
        {showJoinLeave: false},
        '1 day',
    ],
    ['no prompt to add users outside of a thread', posts([1, {type: 'system_ephemeral_add_to_channel'}]), {}, ''],
    ['it in one', posts([1, {type: 'system_ephemeral_add_to_channel'}]), {showAddPrompts: true}, '1 day'],
])('shows %s', (_, list, change, expected) => {
    const items = addSeparators(list, {...reader, ...change});
    // Date lines contain a timestamp, so they are shortened to "day" to keep the expected texts
    // readable.
    expect(items.map(item => item.replace(/^date-.*/, 'day').replace('start-of-new-messages', 'new')).join(' ')).toBe(
        expected,
    );
});

it('begins a day at midnight in the time zone of the user, and where the clocks change', () => {
    const at = (text: string) =>
        ({id: text, create_at: Date.parse(`2026-${text}:00Z`), type: '', props: {}}) as PostRecord;
    // Daylight saving time ends on 1 November in New York, where the clocks are four hours behind UTC until then.
    const list = ['11-02T04:30', '11-01T05:30', '11-01T04:30', '11-01T03:30'].map(at);
    // 1 November lasts 25 hours there, from 04:00 UTC to 05:00 UTC on the next day. The newest
    // post, at 04:30 UTC, is still on it and gets no line; a day of fixed 24 hours would add a
    // third one.
    const items = addSeparators(list, {...reader, timezone: 'America/New_York'});
    expect(items.filter(isDateLine).map(getDateForDateLine)).toEqual([list[2]?.create_at, list[3]?.create_at]);
});

it('combines up to a hundred user-activity posts', () => {
    const typeOf = (id: string) => (id.startsWith('j') ? 'system_join_channel' : '');
    const combine = (items: string[]) => combineUserActivity(items, typeOf);
    // The date line ends the run, so `j3` starts a new item although it is also a join post.
    expect(combine(['a', 'j1', 'j2', 'date-1', 'j3', 'b'])).toEqual([
        'a',
        'user-activity-j1_j2',
        'date-1',
        'user-activity-j3',
        'b',
    ]);
    const many = Array.from({length: 250}, (_, index) => `j${index}`);
    expect(combine(many).map(item => item.split('_').length)).toEqual([100, 100, 50]);
    const plain = ['a', 'date-1'];
    // `toBe` compares identity: without user activity the very same array must come back, not a
    // copy.
    expect(combine(plain)).toBe(plain);
});

it.each([
    ['above', 'd c'],
    ['in view', 'd c start-of-new-messages'],
    ['below', 'b a'],
])('finds the line above the new posts %s if "%s" are in view', (place, inView) => {
    const items = ['d', 'c', 'start-of-new-messages', 'b', 'a'];
    // `findNewMessagesLine` wants the visible items oldest first, hence the reversal. The line has
    // index 2: with "d c" the oldest visible index is 1, so it is above; with "b a" the newest is
    // 3, so it is below.
    expect(findNewMessagesLine(items, inView.split(' ').reverse())).toBe(place);
});

it('finds the posts among items', () => {
    // Only `b` counts as a message, as combined items and lines don't. The first post id is taken
    // out of the combined item.
    const items = ['start-of-new-messages', 'user-activity-d_c', 'b', 'user-activity-a_z', `date-${DAY}`];
    expect([messageCount(items), getFirstPostId(items), getFirstPostId(['date-1'])]).toEqual([1, 'd', '']);
    // Parsing stops at the first character that is not a digit, so a suffix does no harm.
    expect(getDateForDateLine(`date-${DAY}-index-3`)).toBe(DAY);
});
