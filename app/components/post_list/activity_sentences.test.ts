/*
 * Checks how `getActivitySentences` turns combined join, leave, add and remove entries into
 * sentences: who is named, in what order, and which sentences are split, merged or dropped.
 * `describe` builds the input from short entries and flattens each sentence to one string, so that
 * a single comparison covers kind, names, actor and order. The tests share one context, in which
 * the current user is ann with the id "me", and override single fields of it.
 */
import {expect, it} from 'vitest';
import {getTextIn} from '@/i18n/locales';
import {getActivitySentences, type SentenceContext} from './activity_sentences';

const context: SentenceContext = {
    userId: 'me',
    username: 'ann',
    showJoinLeave: true,
    usernamesById: {me: 'ann', b: 'bob', c: 'cleo'},
    locale: 'en',
    // Stays English when a test changes `locale`, so the French case still expects "You" and shows
    // only the different grouping.
    text: (id, values) => getTextIn('en', id, values),
};

type Entry = [type: string, userIds: string[], actorId?: string];

/** Formats each sentence as "kind: names / actor". */
const describe = (entries: Entry[], change: Partial<SentenceContext> = {}) =>
    getActivitySentences(
        {
            allUserIds: [],
            allUsernames: ['gil'],
            messageData: entries.map(([type, userIds, actorId]) => ({postType: `system_${type}`, userIds, actorId})),
        },
        {...context, ...change},
    ).map(({kind, names, actor}) => `${kind}: ${names.join(', ')} / ${actor}`);

// The id "x" has no username in the context: as a member it becomes "Someone", as an actor it
// leaves the part after the slash empty. "gil" is missing there too, but is listed in
// `allUsernames` and so keeps its name.
it.each<[string, Entry[], string[]]>([
    ['the current user first', [['join_channel', ['b', 'me']]], ['joined_channel: You, @bob / ']],
    ['the current user, given by username', [['add_to_channel', ['ann'], 'b']], ['added_to_channel: You / @bob']],
    ['the current user as the actor', [['add_to_team', ['b'], 'me']], ['added_to_team: @bob / you']],
    ['a user who is not loaded yet', [['leave_channel', ['x']]], ['left_channel: Someone / ']],
    ['a user who is given by username only', [['add_to_channel', ['gil'], 'x']], ['added_to_channel: @gil / ']],
    [
        'all removed users in one sentence at the end',
        [
            ['remove_from_channel', ['b'], 'x'],
            ['remove_from_channel', ['c', 'b'], 'b'],
            ['remove_from_team', ['b']],
        ],
        ['removed_from_team: @bob / ', 'removed_from_channel: @bob, @cleo / you'],
    ],
])('names %s', (_, entries, expected) => {
    expect(describe(entries)).toEqual(expected);
});

it('leaves out others who join or leave if the user hides such messages', () => {
    // The second entry yields no sentence, as it names nobody but another user. The last one keeps
    // both names, because the current user added them.
    const entries: Entry[] = [
        ['join_channel', ['b', 'me']],
        ['join_team', ['b']],
        ['add_to_channel', ['b', 'me'], 'c'],
        ['add_to_channel', ['gil', 'ann'], 'b'],
        ['add_to_channel', ['b', 'c'], 'me'],
    ];
    expect(describe(entries, {showJoinLeave: false})).toEqual([
        'joined_channel: You / ',
        'added_to_channel: You / @cleo',
        'added_to_channel: You / @bob',
        'added_to_channel: @bob, @cleo / you',
    ]);
});

it('gives the current user a separate sentence in languages that inflect the verb', () => {
    expect(describe([['join_channel', ['b', 'me', 'c']]], {locale: 'fr'})).toEqual([
        'joined_channel: You / ',
        'joined_channel: @bob, @cleo / ',
    ]);
});
