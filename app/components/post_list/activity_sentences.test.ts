import {expect, it} from 'vitest';
import {getTextIn} from '@/i18n/locales';
import {type ActivityReader, getActivitySentences} from './activity_sentences';

const reader: ActivityReader = {
    userId: 'me',
    username: 'ann',
    showJoinLeave: true,
    usernames: {me: 'ann', b: 'bob', c: 'cleo'},
    locale: 'en',
    text: (id, values) => getTextIn('en', id, values),
};

type Entry = [type: string, userIds: string[], actorId?: string];

/** Each sentence as "kind: names / actor". */
const read = (entries: Entry[], change: Partial<ActivityReader> = {}) =>
    getActivitySentences(
        {
            allUserIds: [],
            allUsernames: ['gil'],
            messageData: entries.map(([type, userIds, actorId]) => ({postType: `system_${type}`, userIds, actorId})),
        },
        {...reader, ...change},
    ).map(({kind, names, actor}) => `${kind}: ${names.join(', ')} / ${actor}`);

it.each<[string, Entry[], string[]]>([
    ['the reader first', [['join_channel', ['b', 'me']]], ['joined_channel: You, @bob / ']],
    ['the reader by name', [['add_to_channel', ['ann'], 'b']], ['added_to_channel: You / @bob']],
    ['what the reader did', [['add_to_team', ['b'], 'me']], ['added_to_team: @bob / you']],
    ['who is not known yet', [['leave_channel', ['x']]], ['left_channel: Someone / ']],
    ['who is known by name alone', [['add_to_channel', ['gil'], 'x']], ['added_to_channel: @gil / ']],
    [
        'all removed in one sentence, at the end',
        [
            ['remove_from_channel', ['b'], 'x'],
            ['remove_from_channel', ['c', 'b'], 'b'],
            ['remove_from_team', ['b']],
        ],
        ['removed_from_team: @bob / ', 'removed_from_channel: @bob, @cleo / you'],
    ],
])('names %s', (_, entries, expected) => {
    expect(read(entries)).toEqual(expected);
});

it('leaves out the coming and going of others on demand', () => {
    const entries: Entry[] = [
        ['join_channel', ['b', 'me']],
        ['join_team', ['b']],
        ['add_to_channel', ['b', 'me'], 'c'],
        ['add_to_channel', ['gil', 'ann'], 'b'],
        ['add_to_channel', ['b', 'c'], 'me'],
    ];
    expect(read(entries, {showJoinLeave: false})).toEqual([
        'joined_channel: You / ',
        'added_to_channel: You / @cleo',
        'added_to_channel: You / @bob',
        'added_to_channel: @bob, @cleo / you',
    ]);
});

it('gives the reader a sentence where verbs depend on who acts', () => {
    expect(read([['join_channel', ['b', 'me', 'c']]], {locale: 'fr'})).toEqual([
        'joined_channel: You / ',
        'joined_channel: @bob, @cleo / ',
    ]);
});
