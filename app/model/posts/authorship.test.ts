/*
 * Checks when a post loses its picture and name, and which author name is shown otherwise. Each
 * table row pairs a post with the one before it and passes both to `areConsecutivePosts`; the last
 * test calls `postUserDisplayName` with one webhook post under different settings. The builders
 * give defaults that count as consecutive, so a row names only the field that decides its result.
 */
import {expect, it} from 'vitest';
import type {UserRecord} from '@/model/users/types';
import {areConsecutivePosts, postUserDisplayName} from './authorship';
import type {PostRecord} from './types';

const MINUTE = 60_000;

const post = (fields: Partial<PostRecord> = {}): PostRecord =>
    ({id: 'new', user_id: 'ann', root_id: '', create_at: 6 * MINUTE, type: '', props: {}, ...fields}) as PostRecord;

const older = (fields: Partial<PostRecord> = {}) => post({id: 'old', create_at: 4 * MINUTE, ...fields});

// The defaults are two minutes apart. The limit is inclusive: minute 6 minus minute 1 is exactly
// 300000 ms and passes, while one millisecond more fails. For `from_webhook`, a non-empty text is
// enough here, even "false".
it.each<[boolean, string, PostRecord, PostRecord?]>([
    [true, 'soon after another one', post(), older()],
    [true, 'five minutes later', post(), older({create_at: MINUTE})],
    [false, 'more than five minutes later', post(), older({create_at: MINUTE - 1})],
    [false, 'after a post of another user', post(), older({user_id: 'bob'})],
    [false, 'first', post()],
    [true, 'after its root post', post({root_id: 'old'}), older()],
    [true, 'after a reply in the same thread', post({root_id: 'r'}), older({root_id: 'r'})],
    [false, 'after a reply in another thread', post({root_id: 'r'}), older({root_id: 's'})],
    [false, 'after a system message', post(), older({type: 'system_join_channel'})],
    [false, 'by a webhook', post({props: {from_webhook: 'false'}}), older()],
])('is shown without picture and name, %s, when written %s', (expected, _, written, before) => {
    expect(areConsecutivePosts(written, before)).toBe(expected);
});

it('shows the name that a webhook sets, if the server allows it', () => {
    const author = {username: 'ann', nickname: 'Annie'} as UserRecord;
    const hook = post({props: {from_webhook: 'true', override_username: 'Weather'}});
    // The override needs both the setting and `from_webhook` equal to "true". The third call drops
    // that prop, so the name comes from the author and the display setting.
    expect([
        postUserDisplayName(hook, author, 'username', true),
        postUserDisplayName(hook, author, 'username', false),
        postUserDisplayName({...hook, props: {override_username: 'Weather'}}, author, 'nickname_full_name', true),
    ]).toEqual(['Weather', 'ann', 'Annie']);
});
