import {expect, it} from 'vitest';
import type {UserRecord} from '@/model/users/types';
import {areConsecutivePosts, postUserDisplayName} from './authorship';
import type {PostRecord} from './types';

const MINUTE = 60_000;

const post = (fields: Partial<PostRecord> = {}): PostRecord =>
    ({id: 'new', user_id: 'ann', root_id: '', create_at: 6 * MINUTE, type: '', props: {}, ...fields}) as PostRecord;

const older = (fields: Partial<PostRecord> = {}) => post({id: 'old', create_at: 4 * MINUTE, ...fields});

it.each<[boolean, string, PostRecord, PostRecord?]>([
    [true, 'soon after the other', post(), older()],
    [true, 'five minutes later', post(), older({create_at: MINUTE})],
    [false, 'any later', post(), older({create_at: MINUTE - 1})],
    [false, 'after somebody else', post(), older({user_id: 'bob'})],
    [false, 'as the first one', post()],
    [true, 'under what it answers', post({root_id: 'old'}), older()],
    [true, 'among answers to the same', post({root_id: 'r'}), older({root_id: 'r'})],
    [false, 'under another thread', post({root_id: 'r'}), older({root_id: 's'})],
    [false, 'after a notice', post(), older({type: 'system_join_channel'})],
    [false, 'by an integration', post({props: {from_webhook: 'false'}}), older()],
])('goes on, %s, when written %s', (expected, _, written, before) => {
    expect(areConsecutivePosts(written, before)).toBe(expected);
});

it("calls an integration's post by its own name where the server lets it", () => {
    const author = {username: 'ann', nickname: 'Annie'} as UserRecord;
    const hook = post({props: {from_webhook: 'true', override_username: 'Weather'}});
    expect([
        postUserDisplayName(hook, author, 'username', true),
        postUserDisplayName(hook, author, 'username', false),
        postUserDisplayName({...hook, props: {override_username: 'Weather'}}, author, 'nickname_full_name', true),
    ]).toEqual(['Weather', 'ann', 'Annie']);
});
