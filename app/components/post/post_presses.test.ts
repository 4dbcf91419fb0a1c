/*
 * Checks, without rendering anything, what a tap does to a post in four kinds of list and whether
 * a long press has options to offer. The table runs each kind of post through `getTapAction` and
 * `hasOptions` with the permission to delete switched off. A separate test switches it on, because
 * it makes a difference to system messages alone.
 */
import {expect, it} from 'vitest';
import type {PostListLocation} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import {getTapAction, hasOptions} from './post_presses';

const post = (fields: Partial<PostRecord>) => ({id: 'p', type: '', delete_at: 0, ...fields}) as PostRecord;

// A row lists just the places where a tap does something, and a place left out must give null. So
// `{Search: 'openPermalink'}` also asserts that a tap in the other three does nothing. An
// automatic reply has a system type, yet it opens its thread like a message.
it.each<[string, Partial<PostRecord>, Partial<Record<PostListLocation, string>>, boolean]>([
    ['a message', {}, {Channel: 'openThread', Permalink: 'openThread', Search: 'openPermalink'}, true],
    ['a pending message', {pending_post_id: 'p'}, {Search: 'openPermalink'}, false],
    ['a message that could not be sent', {failed: true}, {Search: 'openPermalink'}, false],
    [
        'a deleted message',
        {state: 'DELETED'},
        {Channel: 'remove', Permalink: 'remove', Thread: 'remove', Search: 'openPermalink'},
        false,
    ],
    [
        'an ephemeral message',
        {type: 'system_ephemeral'},
        {Channel: 'remove', Permalink: 'remove', Thread: 'remove', Search: 'openPermalink'},
        false,
    ],
    ['a system message', {type: 'system_join_channel'}, {Search: 'openPermalink'}, false],
    [
        'an automatic reply',
        {type: 'system_auto_responder'},
        {Channel: 'openThread', Permalink: 'openThread', Search: 'openPermalink'},
        false,
    ],
])('returns the tap action and whether there are options for %s', (_, fields, actions, expectedOptions) => {
    for (const location of ['Channel', 'Permalink', 'Thread', 'Search'] as const) {
        expect(getTapAction(post(fields), location)).toBe(actions[location] ?? null);
    }
    expect(hasOptions(post(fields), false)).toBe(expectedOptions);
});

// `delete_at` outweighs the permission: the same notice goes from true to false once it is 1.
it('has options for a system message that the user may delete, and none for deleted posts', () => {
    const notice = post({type: 'system_join_channel'});
    const posts = [notice, {...notice, delete_at: 1}, post({delete_at: 1})];
    expect(posts.map(each => hasOptions(each, true))).toEqual([true, false, false]);
});
