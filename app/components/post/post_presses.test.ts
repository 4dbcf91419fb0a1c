import {expect, it} from 'vitest';
import type {PostListLocation} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import {hasOptions, tapOn} from './post_presses';

const post = (fields: Partial<PostRecord>) => ({id: 'p', type: '', delete_at: 0, ...fields}) as PostRecord;

it.each<[string, Partial<PostRecord>, Partial<Record<PostListLocation, string>>, boolean]>([
    ['a message', {}, {Channel: 'openThread', Permalink: 'openThread', Search: 'openPermalink'}, true],
    ['one on its way', {pending_post_id: 'p'}, {Search: 'openPermalink'}, false],
    ['one that failed', {failed: true}, {Search: 'openPermalink'}, false],
    [
        'a deleted one',
        {state: 'DELETED'},
        {Channel: 'remove', Permalink: 'remove', Thread: 'remove', Search: 'openPermalink'},
        false,
    ],
    [
        'one that only the user sees',
        {type: 'system_ephemeral'},
        {Channel: 'remove', Permalink: 'remove', Thread: 'remove', Search: 'openPermalink'},
        false,
    ],
    ['a notice', {type: 'system_join_channel'}, {Search: 'openPermalink'}, false],
    [
        'an automatic reply',
        {type: 'system_auto_responder'},
        {Channel: 'openThread', Permalink: 'openThread', Search: 'openPermalink'},
        false,
    ],
])('knows what a tap on %s does', (_, fields, taps, canHold) => {
    for (const location of ['Channel', 'Permalink', 'Thread', 'Search'] as const) {
        expect(tapOn(post(fields), location)).toBe(taps[location] ?? null);
    }
    expect(hasOptions(post(fields), false)).toBe(canHold);
});

it('offers options for a notice to those who may delete it, and none for what was deleted', () => {
    const notice = post({type: 'system_join_channel'});
    const posts = [notice, {...notice, delete_at: 1}, post({delete_at: 1})];
    expect(posts.map(each => hasOptions(each, true))).toEqual([true, false, false]);
});
