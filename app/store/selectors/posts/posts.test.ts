/*
 * Checks selectors over posts against small states made by the real posts reducer. `post` makes a
 * record, `load` wraps a page of them in the two actions that store it, and `withPosts` runs such
 * actions and surrounds the result with a fixed user, role and preference. As ids are minutes,
 * expected lists read as times, mostly the newest first.
 */
import {expect, it} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {posts} from '@/store/slices/posts';
import type {GlobalState, PostsState} from '@/store/state';
import {makeGetPostsInChannel} from '@/unused/selectors/decorated_posts';
import {
    getCurrentUsersLatestPost,
    getLatestReplyablePostId,
    getMostRecentPostIdInChannel,
} from '@/unused/selectors/latest_posts';
import {makeGetPostsForIds, makeGetPostsForThread} from '@/unused/selectors/posts';
import {getUnreadPostsChunk} from '@/unused/selectors/unread_posts';
import {immutableMap} from '@/utils/immutable_map';
import {canEditPost} from './post_permissions';
import {
    getLastPostPerChannel,
    makeGetPostIdsAroundPost,
    makeGetPostIdsForThread,
    makeGetPostIdsForThreadWithLimit,
    makeIsPostCommentMention,
} from './posts';

const MINUTE = 60_000;

/** The id of a post is the minute in which it was written. */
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

/** Loads a page, the newest post first. */
const load = (list: PostRecord[], marks: {recent?: boolean; oldest?: boolean} = {recent: true}): Action[] => {
    // The order of the list is kept as it is, so callers pass the newest post first. The channel
    // is that of the first post, so a page holds posts of one channel.
    const data = {order: list.map(({id}) => id), posts: Object.fromEntries(list.map(item => [item.id, item]))};
    const channelId = list[0]?.channel_id ?? '';
    return [
        {type: 'RECEIVED_POSTS', data},
        {type: 'RECEIVED_POSTS_IN_CHANNEL', channelId, data, ...marks},
    ];
};

/**
 * Pass the posts of an earlier state as `stored` to continue from it, or undefined to start with
 * the reducer's initial state. The role allows `edit_post` but not editing the posts of others,
 * and `comments: 'any'` is what lets replies count as mentions.
 */
const withPosts = (stored: PostsState | undefined, actions: Action[], joinLeave = 'true') =>
    ({
        entities: {
            posts: actions.reduce<PostsState | undefined>(posts, stored),
            channels: {channels: {}, currentChannelId: 'c', myMembers: {c: {roles: 'poster'}}},
            teams: {currentTeamId: 't', myMembers: {}},
            users: {
                currentUserId: 'me',
                profiles: immutableMap({me: {id: 'me', username: 'ann', roles: '', notify_props: {comments: 'any'}}}),
            },
            roles: {roles: {poster: {name: 'poster', permissions: ['edit_post']}}},
            preferences: {myPreferences: {'advanced_settings--join_leave': {value: joinLeave}}},
        },
    }) as unknown as GlobalState;

it('returns the same lists when posts of another channel change', () => {
    const list = [post(3), post(2, {root_id: '1'}), post(1)];
    const before = withPosts(undefined, load(list));
    const elsewhere = post(4, {channel_id: 'other'});
    const now = withPosts(before.entities.posts, [{type: 'RECEIVED_NEW_POST', data: elsewhere}]);
    const edited = withPosts(now.entities.posts, [
        {type: 'RECEIVED_POST', data: post(2, {update_at: 9, root_id: '1'})},
    ]);

    // Each selector is created once and used on several states, because `toBe` can hold only if
    // the same instance remembers its earlier result.
    const getThread = makeGetPostIdsForThread();
    const getPosts = makeGetPostsInChannel();
    const getPostsForIds = makeGetPostsForIds();
    const ids = ['2', '3', 'unknown'];
    expect(getLastPostPerChannel(now)).toBe(getLastPostPerChannel(before));
    expect(getPosts(now, 'c')).toBe(getPosts(before, 'c'));
    expect(getPosts(edited, 'c')).not.toBe(getPosts(now, 'c'));
    expect(getPostsForIds(now, ids)).toBe(getPostsForIds(before, ids));
    // The unknown id keeps its place as undefined, while the edit shows in `update_at`.
    expect(getPostsForIds(edited, ids).map(found => found?.update_at)).toEqual([9, 3, undefined]);
    // The thread holds ids only, so a new `update_at` on post 2 leaves the list as it was.
    expect(getThread(edited, '1')).toBe(getThread(now, '1'));
});

it('decorates posts with what surrounds them', () => {
    const list = [
        post(9, {root_id: '1'}),
        post(8, {root_id: '2'}),
        post(7, {root_id: '2'}),
        post(2),
        post(1, {user_id: 'other'}),
    ];
    // Post 9 comments on post 1, but post 8 stands below it in time, so `commentedOnPost` names
    // post 1. Post 7 follows its root, post 2, directly and needs no such hint. Posts 8, 7 and 2
    // share a thread and so all count 2 replies.
    const rows = makeGetPostsInChannel()(withPosts(undefined, load(list)), 'c') ?? [];
    expect(rows.map(row => [row.isFirstReply, row.isLastReply, row.commentedOnPost?.id, row.replyCount])).toEqual([
        [true, true, '1', 1],
        [false, true, undefined, 2],
        [true, false, undefined, 2],
        [false, false, undefined, 2],
        [false, false, undefined, 1],
    ]);
    // Post 2 is false because the older post 1 is by another user, and post 1 because nothing
    // older is in the list.
    expect(rows.map(row => row.consecutivePostByUser)).toEqual([true, true, true, false, false]);
});

it('treats a hidden post as a neighbour', () => {
    const list = [post(3), post(2, {type: 'system_join_channel'}), post(1)];
    // Posts 3 and 1 are by the same user, yet post 3 is not consecutive: its older neighbour is
    // still the join message, which itself gets no row.
    const rows = makeGetPostsInChannel()(withPosts(undefined, load(list), 'false'), 'c');
    expect(rows?.map(({id, consecutivePostByUser}) => [id, consecutivePostByUser])).toEqual([
        ['3', false],
        ['1', false],
    ]);
});

it('returns 60 posts by default, and null for a channel that was not loaded', () => {
    const getPosts = makeGetPostsInChannel();
    const state = withPosts(undefined, load(Array.from({length: 70}, (_, n) => post(100 - n))));
    // A count of 0 falls back to the default chunk, and -1 lifts the limit.
    expect([getPosts(state, 'c', 0)?.length, getPosts(state, 'c', -1)?.length]).toEqual([60, 70]);
    expect(getPosts(state, 'other')).toBeNull();
});

it.each([
    ['the recent block', 9, '10 9'],
    ['a block in the middle', 5, '6 5 4'],
    ['the first block of the channel', 0, '2 1'],
    ['no block, if posts of that time were not loaded', 3, undefined],
])('finds unread posts in %s', (_, minute, expected) => {
    // Three loads with gaps between them stay three blocks. Minute 3 lies between posts 4 and 2,
    // where unloaded posts may exist, so no block is returned. Minute 0 is before all posts and
    // finds a block only because that one is marked as the oldest.
    const state = withPosts(undefined, [
        ...load([post(10), post(9)]),
        ...load([post(6), post(5), post(4)], {}),
        ...load([post(2), post(1)], {oldest: true}),
    ]);
    expect(getUnreadPostsChunk(state, 'c', minute * MINUTE)?.order.join(' ')).toBe(expected);
});

it('finds the latest post to show, to reply to and to edit', () => {
    const list = [post(4, {type: 'system_header_change'}), post(3), post(2, {user_id: 'me'}), post(1)];
    const state = (joinLeave: string) => withPosts(undefined, load(list), joinLeave);
    expect(getMostRecentPostIdInChannel(state('true'), 'c')).toBe('4');
    expect(getMostRecentPostIdInChannel(state('false'), 'c')).toBe('3');
    expect(getMostRecentPostIdInChannel(state('false'), 'other')).toBe('');
    expect(getLatestReplyablePostId(state('true'))).toBe('3');
    expect(getCurrentUsersLatestPost(state('true'))?.id).toBe('2');
    expect(getCurrentUsersLatestPost(state('true'), '1')).toBeUndefined();
});

it('finds replies in threads that the user has replied to', () => {
    const list = [post(4, {root_id: '1'}), post(3, {root_id: '1', user_id: 'me'}), post(2), post(1)];
    const state = withPosts(undefined, load(list));
    const isMention = makeIsPostCommentMention();
    // Post 4 counts because the user has replied in its thread, and so does the root, post 1. Post
    // 3 is the user's own reply, and post 2 has no replies.
    expect(list.map(({id, root_id}) => isMention(state, id, root_id))).toEqual([true, false, false, true]);
    expect(makeGetPostsForThread()(state, {rootId: '1'}).map(({id}) => id)).toEqual(['4', '3', '1']);
});

it('returns a post and its neighbours', () => {
    const list = [9, 8, 7, 6, 5].map(minute => post(minute, {root_id: '4'}));
    const state = withPosts(undefined, load([...list, post(4)]));
    const around = makeGetPostIdsAroundPost();
    // In these counts, "before" means older and "after" newer. As the ids are newest first, the
    // newer post 8 comes ahead of post 7.
    expect(around(state, '7', 'c', {postsBeforeCount: 1, postsAfterCount: 1})).toEqual(['8', '7', '6']);
    expect(around(state, '7', 'c', {postsBeforeCount: -1, postsAfterCount: 0})).toEqual(['7', '6', '5', '4']);
    expect(around(state, 'unknown', 'c')).toBeNull();
    const ofThread = makeGetPostIdsForThreadWithLimit();
    expect(ofThread(state, '4', '9', {postsBeforeCount: 2})).toEqual(['9', '8', '7']);
    // A post that the thread lacks gives the whole thread despite the limit, whereas the channel
    // selector above returns null.
    expect(ofThread(state, '4', 'unknown', {postsBeforeCount: 2})).toEqual(['9', '8', '7', '6', '5', '4']);
});

it('includes a search result in its thread', () => {
    // The reply arrives without the action that places posts in a channel block. The thread
    // selector finds it by its `root_id` among all stored posts.
    const found: Action = {type: 'RECEIVED_POSTS', data: {posts: [post(2, {root_id: '1'})]}};
    expect(makeGetPostIdsForThread()(withPosts(undefined, [...load([post(1)]), found]), '1')).toEqual(['2', '1']);
});

// The limit is in seconds: 301,000 ms is one second past 300. Without a limit, the last two cases
// are refused for other reasons, namely the missing permission for others' posts and the type of
// the message.
it.each([
    ['their own post', {user_id: 'me'}, '300', true],
    ['their own post after the time for it', {user_id: 'me', create_at: Date.now() - 301_000}, '300', false],
    ['their own post at any time', {user_id: 'me', create_at: 0}, '-1', true],
    ["another's post", {}, undefined, false],
    ['a system message', {user_id: 'me', type: 'system_join_channel'}, undefined, false],
])('a member may edit %s: %o with limit %s: %s', (_, fields, PostEditTimeLimit, may) => {
    const data = post(0, {create_at: Date.now(), ...fields});
    const state = withPosts(undefined, []);
    // `withPosts` has no config, so it is added here, before `canEditPost` reads the limit from
    // it.
    Object.assign(state.entities, {general: {config: {PostEditTimeLimit}}});
    expect(canEditPost(state, data, Date.now())).toBe(may);
});
