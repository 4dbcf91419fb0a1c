import {expect, it} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {posts} from '@/store/slices/posts';
import type {GlobalState, PostsState} from '@/store/state';
import {table} from '@/utils/table';
import {canEditPost} from './post_permissions';
import {
    getLastPostPerChannel,
    makeGetPostIdsAroundPost,
    makeGetPostIdsForThread,
    makeGetPostIdsForThreadWithLimit,
} from './posts';

const MINUTE = 60_000;

/** Posts are named after the minute they were written in. */
const post = (minute: number, fields: Partial<PostRecord> = {}) =>
    ({
        id: String(minute),
        channel_id: 'c',
        root_id: '',
        user_id: 'u',
        create_at: minute * MINUTE,
        update_at: minute,
        type: '',
        props: {},
        ...fields,
    }) as PostRecord;

/** Newest first, as pages are. */
const load = (list: PostRecord[], marks: {recent?: boolean; oldest?: boolean} = {recent: true}): Action[] => {
    const data = {order: list.map(({id}) => id), posts: Object.fromEntries(list.map(item => [item.id, item]))};
    const channelId = list[0]?.channel_id ?? '';
    return [
        {type: 'RECEIVED_POSTS', data},
        {type: 'RECEIVED_POSTS_IN_CHANNEL', channelId, data, ...marks},
    ];
};

const withPosts = (stored: PostsState | undefined, actions: Action[], joinLeave = 'true') =>
    ({
        entities: {
            posts: actions.reduce<PostsState | undefined>(posts, stored),
            channels: {channels: {}, currentChannelId: 'c', myMembers: {c: {roles: 'poster'}}},
            teams: {currentTeamId: 't', myMembers: {}},
            users: {currentUserId: 'me', profiles: table({me: {id: 'me', username: 'ann', roles: ''}})},
            roles: {roles: {poster: {name: 'poster', permissions: ['edit_post']}}},
            preferences: {myPreferences: {'advanced_settings--join_leave': {value: joinLeave}}},
        },
    }) as unknown as GlobalState;

it("hands back the same lists while another channel's posts change", () => {
    const list = [post(3), post(2, {root_id: '1'}), post(1)];
    const before = withPosts(undefined, load(list));
    const elsewhere = post(4, {channel_id: 'other'});
    const now = withPosts(before.entities.posts, [{type: 'RECEIVED_NEW_POST', data: elsewhere}]);
    const edited = withPosts(now.entities.posts, [
        {type: 'RECEIVED_POST', data: post(2, {update_at: 9, root_id: '1'})},
    ]);

    const getThread = makeGetPostIdsForThread();
    expect(getLastPostPerChannel(now)).toBe(getLastPostPerChannel(before));
    expect(getThread(edited, '1')).toBe(getThread(now, '1'));
});

it('cuts to a post and its neighbours', () => {
    const list = [9, 8, 7, 6, 5].map(minute => post(minute, {root_id: '4'}));
    const state = withPosts(undefined, load([...list, post(4)]));
    const around = makeGetPostIdsAroundPost();
    expect(around(state, '7', 'c', {postsBeforeCount: 1, postsAfterCount: 1})).toEqual(['8', '7', '6']);
    expect(around(state, '7', 'c', {postsBeforeCount: -1, postsAfterCount: 0})).toEqual(['7', '6', '5', '4']);
    expect(around(state, 'unknown', 'c')).toBeNull();
    const ofThread = makeGetPostIdsForThreadWithLimit();
    expect(ofThread(state, '4', '9', 2, 2)).toEqual(['9', '8', '7']);
    expect(ofThread(state, '4', 'unknown', 2, 2)).toEqual(['9', '8', '7', '6', '5', '4']);
});

it('takes a reply that a search found for a part of its thread', () => {
    const found: Action = {type: 'RECEIVED_POSTS', data: {posts: [post(2, {root_id: '1'})]}};
    expect(makeGetPostIdsForThread()(withPosts(undefined, [...load([post(1)]), found]), '1')).toEqual(['2', '1']);
});

it.each([
    ['their own post', {user_id: 'me'}, '300', true],
    ['their own post after the time for it', {user_id: 'me', create_at: Date.now() - 301_000}, '300', false],
    ['their own post at any time', {user_id: 'me', create_at: 0}, '-1', true],
    ["another's post", {}, undefined, false],
    ['a system message', {user_id: 'me', type: 'system_join_channel'}, undefined, false],
])('a member may edit %s: %o with limit %s: %s', (_, fields, PostEditTimeLimit, may) => {
    const data = post(0, {create_at: Date.now(), ...fields});
    const state = withPosts(undefined, []);
    Object.assign(state.entities, {general: {config: {PostEditTimeLimit}}});
    expect(canEditPost(state, data)).toBe(may);
});
