/*
 * Checks which profiles, statuses and custom emoji the selectors report as missing for given
 * posts. One store state, built once from a series of actions, serves all the cases, and the posts
 * go to the selectors as arguments instead of into the store. Names that the actions leave out,
 * such as bob or eve, are the ones reported.
 */
import {expect, it} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import {getNeededCustomEmojis} from '@/store/selectors/emojis/emojis';
import {run, signedIn, user} from '../../../../test/support/channels';
import {getNeededPostData} from './related_data';

const post = (message: string, fields: Partial<PostRecord> = {}): PostRecord => ({
    id: message,
    channel_id: 'c',
    root_id: '',
    user_id: 'me',
    create_at: 1,
    update_at: 1,
    edit_at: 0,
    delete_at: 0,
    type: '',
    message,
    props: {},
    ...fields,
});

const state = run(
    signedIn([], []),
    {type: 'RECEIVED_PROFILES_LIST', data: [user('ann'), user('dot.')]},
    {type: 'RECEIVED_STATUS', data: {user_id: 'ann', status: 'away'}},
    {type: 'CLIENT_CONFIG_RECEIVED', data: {EnableCustomEmoji: 'true'}},
    {type: 'RECEIVED_CUSTOM_EMOJI', data: {id: '1', name: 'party', creator_id: 'ann'}},
    {type: 'CUSTOM_EMOJI_DOES_NOT_EXIST', data: 'gone'},
);

it.each([
    ['@ann and @bob', ['bob']],
    ['Ask @bob.', ['bob.', 'bob']],
    ['@dot.', []],
    ['@ann- @constructor', ['constructor']],
    ['@Ann and @BOB, @all, @here! @channel. @All', ['bob']],
    ['me@example.org', []],
])('finds the missing profiles for "%s"', (message, usernames) => {
    expect(getNeededPostData(state, [post(message)]).usernames).toEqual(usernames);
});

it('finds the missing profile of a guest who was added', () => {
    const added = post('gil added', {type: 'system_add_guest_to_chan', props: {addedUsername: 'gil'}});
    expect(getNeededPostData(state, [added]).usernames).toEqual(['gil']);
});

it('finds missing profiles of authors and participants, and statuses of authors, but never the own profile', () => {
    const participants = ['me', 'ann', 'tom'].map(id => ({id}));
    // The ids collect as me, ann, tom, eve, and the first two drop out. Tom wrote none of the
    // posts, so his status isn't needed.
    const posts = ['me', 'ann', 'eve', 'eve'].map(user_id => post('', {user_id, participants}));
    expect(getNeededPostData(state, posts)).toEqual({usernames: [], userIds: ['tom', 'eve'], statuses: ['me', 'eve']});
});

// Even empty metadata is enough to skip a post.
it.each<[string, PostRecord, string[]]>([
    ['adjacent names', post(':one::two:'), ['one', 'two']],
    ['a colon between two words', post(':one:two:'), ['two']],
    ['names that are known to exist or not to exist', post(':party: :gone: :new:'), ['new']],
    [
        'attachments',
        post('', {props: {attachments: [{fields: [{value: ':a:'}, {}], pretext: ':b:', text: ':c:'}]}}),
        ['a', 'b', 'c'],
    ],
    ['metadata, which include the emoji', post(':new:', {metadata: {}}), []],
])('finds missing custom emoji in a post with %s', (_, given, names) => {
    expect([...getNeededCustomEmojis(state, [given])]).toEqual(names);
});
