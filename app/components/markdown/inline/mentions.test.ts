/*
 * Checks how `findMention` splits a typed name into a known name and the punctuation behind it,
 * and when it highlights the result.
 */
import {expect, it} from 'vitest';
import type {GroupRecord} from '@/model/groups';
import type {UserRecord} from '@/model/users/types';
import {findMention} from './mentions';

/**
 * "joe-" ends with a character that may also be punctuation: "joe-." must lose only the dot.
 */
const users = new Map(['sam', 'anne', 'joe-'].map(username => [username, {username} as UserRecord]));
const groups = new Map([['dev', {name: 'dev'} as GroupRecord]]);

it.each([
    ['Sam', {name: 'sam', suffix: '', isHighlighted: true}],
    ['sam._', {name: 'sam', suffix: '._', isHighlighted: true}],
    ['anne', {name: 'anne', suffix: '', isHighlighted: false}],
    ['joe-.', {name: 'joe-', suffix: '.', isHighlighted: false}],
    ['Dev..', {name: 'dev', suffix: '..', isHighlighted: true}],
    ['Here_', {name: 'Here', suffix: '_', isHighlighted: true}],
    ['here_we_go', undefined],
    ['nobody.here', undefined],
    ['samuel', undefined],
])('finds the mentioned user or group for "@%s"', (mentionName, expected) => {
    const mention = findMention(mentionName, {
        findUser: name => users.get(name),
        findGroup: name => groups.get(name),
        mentionKeys: [{key: ''}, {key: '@sam'}, {key: '@dev'}, {key: '@channel'}],
    });
    // Groups and channel-wide names have no entry in `users`. `toEqual` ignores the undefined
    // `user` that this adds.
    expect(mention).toEqual(expected && {...expected, user: users.get(expected.name)});
});
