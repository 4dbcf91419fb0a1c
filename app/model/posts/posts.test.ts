/*
 * Checks the rules for single posts: their sort order, whether join and leave messages are hidden,
 * and whether a reply notifies the user. The tables state only the fields that matter, and `post`
 * fills in an author other than the user "me".
 */
import {expect, it} from 'vitest';
import type {UserRecord} from '@/model/users/types';
import {comparePosts, isPostCommentMention, shouldFilterJoinLeavePost} from './posts';
import type {PostRecord} from './types';

const post = (fields: Partial<PostRecord>) => ({id: 'p', user_id: 'other', props: {}, ...fields}) as PostRecord;

it('sorts failed posts first, then pending ones', () => {
    // `failed` is older than `new` yet comes first, because time only decides between posts of
    // equal rank. An id equal to `pending_post_id` marks a post as being sent.
    const posts = [
        post({id: 'old', create_at: 1}),
        post({id: 'new', create_at: 9}),
        post({id: 'failed', create_at: 2, failed: true}),
        post({id: 'sending', pending_post_id: 'sending', create_at: 3}),
    ];
    expect(posts.sort(comparePosts).map(({id}) => id)).toEqual(['failed', 'sending', 'new', 'old']);
});

// A message stays visible if it names "ann" as the one who joined, was added or was removed, also
// within a combined post. Guest joins stay because their type is not among the filtered ones.
it.each<[string, Partial<PostRecord>, boolean]>([
    ['someone joining', {type: 'system_join_channel', props: {username: 'bob'}}, true],
    ['the user being added', {type: 'system_add_to_channel', props: {username: 'bob', addedUsername: 'ann'}}, false],
    [
        'several users joining, including the user',
        {type: 'system_combined_user_activity', user_activity_posts: [post({props: {removedUsername: 'ann'}})]},
        false,
    ],
    ['a guest joining', {type: 'system_guest_join_channel', props: {username: 'bob'}}, false],
])('hides %s: %o, %s', (_, fields, isHidden) => {
    expect(shouldFilterJoinLeavePost(post(fields), false, 'ann')).toBe(isHidden);
    // With the setting on, the same posts are all kept, whatever their type or user.
    expect(shouldFilterJoinLeavePost(post(fields), true, 'ann')).toBe(false);
});

// The user's own comment never notifies them unless a webhook posted it. "root" ignores replies to
// threads of others, and a missing setting acts like "never".
it.each<[string | undefined, Partial<PostRecord>, string, boolean, boolean]>([
    ['any', {}, 'me', false, true],
    ['any', {}, 'other', true, true],
    ['any', {}, 'other', false, false],
    ['any', {user_id: 'me'}, 'me', true, false],
    ['any', {user_id: 'me', props: {from_webhook: 'true'}}, 'me', true, true],
    ['root', {}, 'me', false, true],
    ['root', {}, 'other', true, false],
    ['never', {}, 'me', true, false],
    [undefined, {}, 'me', true, false],
])(
    'with "%s", a comment %o on a post by %s, replied to: %s, mentions the user: %s',
    (comments, fields, by, replied, is) => {
        expect(
            isPostCommentMention({
                post: post(fields),
                currentUser: {id: 'me', notify_props: {comments}} as UserRecord,
                threadRepliedToByCurrentUser: replied,
                rootPost: post({user_id: by}),
            }),
        ).toBe(is);
    },
);
