import {describe, expect, it} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {posts} from '@/store/slices/posts';
import type {GlobalState, PostsState} from '@/store/state';
import {table} from '@/utils/table';
import {getPostsInCurrentChannel, makeGetPostsInChannel} from './decorated_posts';
import {getLatestReplyablePostId, getMostRecentPostIdInChannel} from './latest_posts';
import {canEditPost} from './post_permissions';
import {
    getLastPostPerChannel,
    makeGetPostIdsAroundPost,
    makeGetPostIdsForThread,
    makeGetPostIdsForThreadWithLimit,
    makeGetPostsForIds,
} from './posts';
import {getUnreadPostsChunk} from './unread_posts';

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
            channels: {currentChannelId: 'c', myMembers: {c: {roles: 'poster'}}},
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

    const getPostsForIds = makeGetPostsForIds();
    const getThread = makeGetPostIdsForThread();
    const order = ['2', '3', 'unknown'];
    for (const select of [
        getLastPostPerChannel,
        getPostsInCurrentChannel,
        (state: GlobalState) => getPostsForIds(state, order),
    ]) {
        expect(select(now)).toBe(select(before));
    }
    expect(getPostsInCurrentChannel(edited)).not.toBe(getPostsInCurrentChannel(now));
    expect(getPostsForIds(edited, order)[0]?.update_at).toBe(9);
    expect(getThread(edited, '1')).toBe(getThread(now, '1'));
});

describe('a list of posts', () => {
    const getPosts = makeGetPostsInChannel();

    it('shows what stands around each post', () => {
        const list = [
            post(9, {root_id: '1'}),
            post(8, {root_id: '2'}),
            post(7, {root_id: '2'}),
            post(2),
            post(1, {user_id: 'other'}),
        ];
        const rows = getPosts(withPosts(undefined, load(list)), 'c') ?? [];
        expect(rows.map(row => [row.isFirstReply, row.isLastReply, row.commentedOnPost?.id, row.replyCount])).toEqual([
            [true, true, '1', 1],
            [false, true, undefined, 2],
            [true, false, undefined, 2],
            [false, false, undefined, 2],
            [false, false, undefined, 1],
        ]);
        expect(rows.map(row => row.consecutivePostByUser)).toEqual([true, true, true, false, false]);
    });

    it('counts a hidden post as a neighbour', () => {
        const list = [post(3), post(2, {type: 'system_join_channel'}), post(1)];
        const rows = getPosts(withPosts(undefined, load(list), 'false'), 'c');
        expect(rows?.map(({id, consecutivePostByUser}) => [id, consecutivePostByUser])).toEqual([
            ['3', false],
            ['1', false],
        ]);
    });

    it('has sixty posts unless told otherwise, and none before the channel was loaded', () => {
        const state = withPosts(undefined, load(Array.from({length: 70}, (_, n) => post(100 - n))));
        expect([getPosts(state, 'c', 0)?.length, getPosts(state, 'c', -1)?.length]).toEqual([60, 70]);
        expect(getPosts(state, 'other')).toBeNull();
    });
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
    ['reaches back to the time', 9, '10 9'],
    ['spans the time', 5, '6 5 4'],
    ["holds the channel's first post", 0, '2 1'],
    ['is none where the time was not loaded', 3, undefined],
])('unread posts begin in the block that %s', (_, minute, expected) => {
    const state = withPosts(undefined, [
        ...load([post(10), post(9)]),
        ...load([post(6), post(5), post(4)], {}),
        ...load([post(2), post(1)], {oldest: true}),
    ]);
    expect(getUnreadPostsChunk(state, 'c', minute * MINUTE)?.order.join(' ')).toBe(expected);
});

it('passes over system messages to the latest post', () => {
    const state = (joinLeave: string) =>
        withPosts(undefined, load([post(3, {type: 'system_header_change'}), post(2), post(1)]), joinLeave);
    expect(getMostRecentPostIdInChannel(state('true'), 'c')).toBe('3');
    expect(getMostRecentPostIdInChannel(state('false'), 'c')).toBe('2');
    expect(getMostRecentPostIdInChannel(state('false'), 'other')).toBe('');
    expect(getLatestReplyablePostId(state('true'))).toBe('2');
});

it.each([
    ['their own post', {user_id: 'me'}, '300', true],
    ['their own post after the time for it', {user_id: 'me', create_at: Date.now() - 301_000}, '300', false],
    ['their own post at any time', {user_id: 'me', create_at: 0}, '-1', true],
    ["another's post", {}, undefined, false],
    ['a system message', {user_id: 'me', type: 'system_join_channel'}, undefined, false],
])('a member may edit %s: %o with limit %s: %s', (_, fields, PostEditTimeLimit, may) => {
    const data = post(0, {create_at: Date.now(), ...fields});
    expect(canEditPost(withPosts(undefined, []), {PostEditTimeLimit}, 't', 'c', 'me', data)).toBe(may);
});
