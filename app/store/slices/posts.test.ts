/*
 * Runs the complete reducer of posts on sequences of actions and compares the records, channel
 * blocks and threads that result. Small helpers build posts and pages from numbers, so an expected
 * order such as '10 9 8' can be read as a list from the newest to the oldest. Many cases continue
 * from a shared state, which works because the reducer returns new states instead of changing the
 * given one. The last test also reads the message history through its selector.
 */
import {describe, expect, it} from 'vitest';
import type {MessageType, PostBlock, PostRecord} from '@/model/posts/types';
import type {GlobalState, PostsState} from '@/store/state';
import {makeGetMessageInHistoryItem} from '@/unused/selectors/message_history';
import type {Action} from '../actions';
import {posts} from './posts';

/**
 * Applies the actions from left to right. An `undefined` state makes the reducer begin with its
 * initial one; without actions it would be returned as it is, which the cast hides.
 */
const apply = (state: PostsState | undefined, ...actions: Action[]) => actions.reduce(posts, state) as PostsState;

/** The id of a post is the time when it was written. */
const post = (time: number, fields: Partial<PostRecord> = {}): PostRecord => ({
    id: String(time),
    channel_id: 'c',
    root_id: '',
    user_id: 'u',
    create_at: time,
    update_at: time,
    edit_at: 0,
    delete_at: 0,
    type: '',
    message: '',
    props: {},
    ...fields,
});

/**
 * `order` carries the sequence of the page. The keys of `posts` can't, because JavaScript
 * enumerates integer keys in ascending order, whatever order they were added in.
 */
const page = (...times: number[]) => ({
    order: times.map(String),
    posts: Object.fromEntries(times.map(time => [time, post(time)])),
});

/**
 * The order of the two actions matters: the first stores the records, and the second lists them
 * and needs them stored.
 */
const load = (times: number[], marks: {recent?: boolean; oldest?: boolean} = {}): Action[] => [
    {type: 'RECEIVED_POSTS', data: page(...times)},
    {type: 'RECEIVED_POSTS_IN_CHANNEL', channelId: 'c', data: page(...times), ...marks},
];

const received = (data: PostRecord): Action => ({type: 'RECEIVED_POST', data});
const created = (data: PostRecord): Action => ({type: 'RECEIVED_NEW_POST', data});

/**
 * Gives one string for each block, in the order in which the blocks are stored, or `undefined` for
 * a channel that has none.
 */
const orders = (state: PostsState) => state.postsInChannel.c?.map(({order}) => order.join(' '));

describe('a pending post', () => {
    // An `id` equal to `pending_post_id` marks a post as not sent yet. The server's copy has its
    // own id but the same `pending_post_id`, which connects the two.
    const pending = post(9, {id: 'u:9', pending_post_id: 'u:9', root_id: '1'});
    const sending = apply(undefined, ...load([3, 2, 1], {recent: true}), created(pending), created(post(10)));

    it('is listed in the channel and in its thread', () => {
        // The pending post comes first although it was written at 9, before post 10.
        expect(orders(sending)).toEqual(['u:9 10 3 2 1']);
        expect(sending.postsInThread.get('1')).toEqual(['u:9']);
        expect(sending.pendingPostIds).toEqual(['u:9']);
    });

    it('is replaced by the post of the server', () => {
        // The server dates the post at 8, so it moves below 10. The temporary id has to vanish
        // from the channel, the thread, the pending ids and the table.
        const sent = apply(sending, received({...pending, id: '8', create_at: 8, update_at: 10}));
        expect(orders(sent)).toEqual(['10 8 3 2 1']);
        expect(sent.postsInThread.get('1')).toEqual(['8']);
        expect([sent.pendingPostIds, sent.posts.has('u:9')]).toEqual([[], false]);
    });

    it('is placed by the time of the server, above an ephemeral post that arrived first', () => {
        // The ephemeral post 12 is listed before the server's copy 11 arrives, so that copy can't
        // simply be put on top.
        const whispered = created(post(12, {type: 'system_ephemeral'}));
        const sent = received({...pending, id: '11', create_at: 11, update_at: 11});
        expect(orders(apply(sending, whispered, sent))).toEqual(['12 11 10 3 2 1']);
    });

    it('is replaced by a post that a search has stored before', () => {
        // `RECEIVED_POSTS` stores the server's copy without listing it. The later `RECEIVED_POST`
        // then brings nothing new for the table, but still has to replace the pending id in the
        // list.
        const data = {...pending, id: '8', update_at: 10};
        const found: Action = {type: 'RECEIVED_POSTS', data: {posts: [data]}};
        expect(orders(apply(sending, found, received(data)))).toEqual(['10 8 3 2 1']);
    });

    it('is kept if its thread was deleted at a later time of the server', () => {
        // The root is deleted at 20, and the pending reply was written at 9. An ordinary reply to
        // a deleted root is ignored, as a later test shows, but a pending one must not be lost.
        const deleted: Action = {type: 'POST_DELETED', data: post(1, {update_at: 20})};
        expect(apply(undefined, ...load([1]), deleted, created(pending)).posts.has('u:9')).toBe(true);
    });

    it('stays listed after it failed, until it is removed', () => {
        // A failed post keeps its temporary id. It no longer counts as pending, but its record and
        // its place in the list remain until `POST_REMOVED`.
        const failed = apply(sending, received({...pending, failed: true, update_at: 11}));
        expect(orders(failed)).toEqual(['u:9 10 3 2 1']);
        expect([failed.pendingPostIds, failed.posts.get('u:9')?.failed]).toEqual([[], true]);
        const removed = apply(failed, {type: 'POST_REMOVED', data: pending});
        expect(orders(removed)).toEqual(['10 3 2 1']);
        expect(removed.posts.has('u:9')).toBe(false);
    });
});

const write = (time: number) => post(time, {id: `u:${time}`, pending_post_id: `u:${time}`});
const begin = (time: number) => created(write(time));
/**
 * All failures have the same `update_at`, 31, so only `create_at` can tell the failed posts apart
 * when they are sorted.
 */
const fail = (time: number) => received({...write(time), failed: true, update_at: 31});

it('sorts failed posts by the time when they were written', () => {
    // In the first sequence each post fails before the next is written. In the second all are
    // written first and fail in the order 5, 4, 6. Both must give the same list.
    for (const actions of [
        [begin(4), fail(4), begin(5), fail(5), begin(6), fail(6)],
        [begin(4), begin(5), begin(6), fail(5), fail(4), fail(6)],
    ]) {
        expect(orders(apply(undefined, ...load([3, 2, 1], {recent: true}), ...actions))).toEqual(['u:6 u:5 u:4 3 2 1']);
    }
});

it('lists a failed post first while others are sent', () => {
    // The copies have rising times of change: 31 for the failure, 32 for the retry and 33 for the
    // server's post. Each is therefore newer than the one it replaces.
    const sent = (time: number) => post(time, {pending_post_id: `u:${time}`, update_at: 33});
    const retry = (time: number) => created({...write(time), update_at: 32});
    // Leaves post 4 failed and post 5 still pending.
    const loaded = apply(undefined, ...load([3, 2, 1], {recent: true}), begin(4), fail(4), begin(5));
    // The server's copy replaces the pending one whether it arrives as a new post, like 5, or as a
    // known one, like 6. The failed post 4 stays above both.
    expect(orders(apply(loaded, begin(6), created(sent(5)), received(sent(6))))).toEqual(['u:4 6 5 3 2 1']);
    // Here 5 fails too, is sent again under the same temporary id, and is then replaced by the
    // server's copy.
    expect(orders(apply(loaded, fail(5), retry(5), received(sent(5))))).toEqual(['u:4 5 3 2 1']);
    const older: Action = {type: 'RECEIVED_POSTS_BEFORE', channelId: 'c', data: page(0.5), beforePostId: '1'};
    // Post 0.5 is stored first and then joined to the block at post 1. Adding an older page must
    // not move the failed post from the top.
    const scrolled = apply(loaded, created(sent(5)), {type: 'RECEIVED_POSTS', data: page(0.5)}, older);
    expect(orders(scrolled)).toEqual(['u:4 5 3 2 1 0.5']);
});

describe('a received post', () => {
    const stored = post(1, {message: 'old', file_ids: ['f'], is_following: true});
    const holding = apply(undefined, received(stored));

    // The last column holds the fields that the stored post must have, or `undefined` if no post
    // may be stored.
    it.each<[string, PostRecord, Partial<PostRecord> | undefined]>([
        ['is ignored if it is not newer', post(1, {message: 'new'}), stored],
        [
            'keeps `is_following` if it lacks the field',
            post(1, {message: 'new', update_at: 2}),
            {message: 'new', is_following: true},
        ],
        ['is marked as deleted', post(1, {update_at: 2, delete_at: 2}), {state: 'DELETED', file_ids: []}],
        ['is not stored if it is deleted already', post(2, {delete_at: 2}), undefined],
    ])('%s', (_, data, expected) => {
        const kept = apply(holding, received(data)).posts.get(data.id);
        // Only the id is checked, so an entry in the table that has no id also passes as not
        // stored.
        expected ? expect(kept).toMatchObject(expected) : expect(kept?.id).toBeUndefined();
    });

    it('is ignored after a newer copy was deleted', () => {
        const reply = post(3, {root_id: '2'});
        // Post 2 first arrives as deleted at 4. The copy from 2 is older and must not bring it
        // back, and reply 3 is ignored because its root is deleted.
        const state = apply(
            holding,
            received(post(2, {update_at: 4, delete_at: 4})),
            received(post(2)),
            received(reply),
        );
        expect([state.posts.get('2')?.id, state.posts.get('3')]).toEqual([undefined, undefined]);
    });

    it('stores its link previews and reactions separately', () => {
        const preview = {type: 'opengraph', url: 'http://x', data: {title: 'X'}};
        const reaction = {user_id: 'u', post_id: '1', emoji_name: 'smile'};
        const state = apply(
            undefined,
            created(post(1, {metadata: {embeds: [preview], reactions: [reaction], files: [], images: {}}})),
        );
        // The embed keeps only its type and URL, and `reactions` and `files` are gone from the
        // metadata, while `images` stays.
        expect(state.posts.get('1')?.metadata).toEqual({embeds: [{type: 'opengraph', url: 'http://x'}], images: {}});
        // Previews are found by the post's id and then by URL, reactions by the post's id and then
        // by user and emoji, as in 'u-smile'.
        expect(state.openGraph.get('1')).toEqual({'http://x': {title: 'X'}});
        expect(state.reactions.get('1')).toEqual({'u-smile': reaction});
    });

    it('updates the participants and the reply count of its root', () => {
        // Replies carry the reply count of their whole thread, which the reducer copies to the
        // root.
        const reply = (time: number, reply_count: number) => created(post(time, {root_id: '1', reply_count}));
        const root = apply(holding, reply(2, 7), reply(3, 0)).posts.get('1');
        // Both replies are by the same user, who is listed once. The count of 0 in the second
        // reply doesn't overwrite the 7.
        expect([root?.participants, root?.reply_count]).toEqual([[{id: 'u'}], 7]);
        // Reply 2 arrives after reply 3, so its count of 6 is outdated and the 7 stays.
        const late = apply(holding, reply(3, 7), reply(2, 6)).posts.get('1');
        expect(late?.reply_count).toBe(7);
        // This copy is newer than the stored root, 2 against 1, but its `last_reply_at` of 0 shows
        // that it doesn't know reply 3. Its `update_at` is taken over, while the count and the
        // participants are kept.
        const copyFromBefore = received(post(1, {update_at: 2, reply_count: 0, last_reply_at: 0, participants: []}));
        const changed = apply(holding, reply(3, 1), copyFromBefore).posts.get('1');
        expect(changed).toMatchObject({update_at: 2, reply_count: 1, participants: [{id: 'u'}]});
        // The reverse case: the root changed at 4, after reply 2 was written, so its empty thread
        // is the newer information and the late reply must not change it.
        const emptied = received(post(1, {update_at: 4, reply_count: 0, last_reply_at: 0, participants: []}));
        expect(apply(holding, emptied, reply(2, 1)).posts.get('1')).toMatchObject({reply_count: 0, participants: []});
        // An ephemeral reply doesn't make its author a participant.
        const whispered = apply(holding, created(post(2, {root_id: '1', type: 'system_ephemeral'})));
        expect(whispered.posts.get('1')?.participants).toBeUndefined();
    });

    it('keeps newer changes of its reactions', () => {
        const reaction = (emoji_name: string, create_at: number) => ({
            user_id: 'u',
            post_id: '1',
            emoji_name,
            create_at,
        });
        // This copy of the post is applied twice. By the second time its reactions are outdated:
        // 'old' has been removed since, and 'new' was added at 5.
        const copy = received(post(1, {metadata: {reactions: [reaction('old', 1)]}}));
        const state = apply(
            undefined,
            copy,
            {type: 'RECEIVED_REACTION', data: reaction('new', 5)},
            {type: 'REACTION_DELETED', data: reaction('old', 1)},
        );
        expect(Object.keys(apply(state, copy).reactions.get('1') ?? {})).toEqual(['u-new']);
        const brief = reaction('brief', 7);
        // The reaction 'brief' was added at 7 and removed again before this copy from 8 arrived.
        // Although the copy is newer than the stored post, it must not restore the reaction.
        const meanwhile = received(post(1, {update_at: 8, metadata: {reactions: [brief]}}));
        const removed = apply(state, {type: 'RECEIVED_REACTION', data: brief}, {type: 'REACTION_DELETED', data: brief});
        expect(apply(removed, meanwhile).reactions.get('1')).toEqual(removed.reactions.get('1'));
    });

    it('changes nothing when it arrives again', () => {
        const data = post(2, {pending_post_id: 'u:2', metadata: {reactions: [], files: []}});
        const state = apply(undefined, ...load([1], {recent: true}), created(data));
        // `toBe` demands the very same state object, so no part of the state may be rebuilt when a
        // known post comes in any of these three ways.
        expect(apply(state, created(data), received(data), {type: 'RECEIVED_POSTS', data: {posts: [data]}})).toBe(
            state,
        );
    });
});

describe('the blocks of a channel', () => {
    // Each case of the table begins with this block, 9 8 7, which holds the channel's newest
    // posts.
    const recent = load([9, 8, 7], {recent: true});
    const older = load([3, 2], {oldest: true});

    // Blocks are joined only where they share a post or a page names its neighbour. The page 7 6 5
    // shares 7 with the first block, which gives 9 8 7 6 5. Loaded as the posts after 3, it also
    // closes the gap to 3 2. The page 20 19 shares nothing with 9 8 7, so it stays a block of its
    // own.
    it.each<[string, Action[], string[]]>([
        ['stay separate if posts between them are missing', older, ['9 8 7', '3 2']],
        ['are merged if they overlap', load([7, 6, 5]), ['9 8 7 6 5']],
        [
            'are merged by a page that continues a block',
            [
                ...older,
                {type: 'RECEIVED_POSTS', data: page(7, 6, 5)},
                {type: 'RECEIVED_POSTS_AFTER', channelId: 'c', data: page(7, 6, 5), afterPostId: '3'},
            ],
            ['9 8 7 6 5 3 2'],
        ],
        ['stay separate from a newest page that leaves a gap', load([20, 19], {recent: true}), ['9 8 7', '20 19']],
        [
            'stay separate also after an event with a post of that page',
            [
                created(post(19)),
                {type: 'RECEIVED_POSTS', data: page(20, 19)},
                {
                    type: 'RECEIVED_POSTS_IN_CHANNEL',
                    channelId: 'c',
                    data: {...page(20, 19), prev_post_id: '18'},
                    recent: true,
                },
            ],
            ['9 8 7', '20 19'],
        ],
        [
            'add newer posts only after a load of changes',
            [
                {type: 'RECEIVED_POSTS', data: page(11, 10, 8, 4)},
                {type: 'RECEIVED_POSTS_SINCE', channelId: 'c', data: page(11, 10, 8, 4)},
            ],
            ['11 10 9 8 7'],
        ],
        ['sort a post that arrives late', [created(post(11)), created(post(10))], ['11 10 9 8 7']],
        ['ignore a new post that is older than the recent block', [created(post(4))], ['9 8 7']],
        ['stay recent when an outdated response arrives', load([5, 4], {recent: true}), ['9 8 7', '5 4']],
        ['add missing posts from the middle of a page', load([9, 8.5, 7]), ['9 8.5 8 7']],
        [
            'ignore a deleted post of an old page',
            [{type: 'POST_DELETED', data: post(10, {update_at: 12})}, ...load([10, 9])],
            ['9 8 7'],
        ],
    ])('%s', (_, actions, expected) => {
        expect(orders(apply(undefined, ...recent, ...actions))).toEqual(expected);
    });

    it('keep a gap between old posts and those that arrived after an outage or are not sent yet', () => {
        const failed = post(12, {id: 'u:12', pending_post_id: 'u:12', failed: true});
        // The failed post and post 23 arrive while 9 8 7 is the recent block. The newest page, 22
        // 11, then shows that posts after 9 may be missing.
        const state = apply(
            undefined,
            ...recent,
            created(failed),
            created(post(23)),
            ...load([22, 11], {recent: true}),
        );
        // Both posts move to the new block: 23 because it is later than 22, the newest of the
        // page, and 'u:12' because it isn't sent yet.
        expect(orders(state)).toEqual(['9 8 7', 'u:12 23 22 11']);
        // Only one block can hold the newest posts, so the old one loses its mark.
        expect(state.postsInChannel.c?.map(block => block.recent)).toEqual([false, true]);
    });

    it('keep `recent` and `oldest` when they are merged', () => {
        // The page shares post 7 with the recent block. The merged block takes `recent` from one
        // and `oldest` from the other.
        const [block] = apply(undefined, ...recent, ...load([7, 1], {oldest: true})).postsInChannel.c as PostBlock[];
        expect(block).toMatchObject({recent: true, oldest: true});
    });

    it('ignore a post that was deleted before it was loaded', () => {
        const deleted = post(10, {update_at: 12, delete_at: 12});
        const since = {order: ['10'], posts: {10: deleted}};
        // Post 10 is deleted while it is unknown to the store. The load of changes still names it
        // in its `order`, but must not list it.
        const state = apply(
            undefined,
            ...recent,
            {type: 'POST_DELETED', data: post(10)},
            {type: 'RECEIVED_POSTS', data: since},
            {type: 'RECEIVED_POSTS_SINCE', channelId: 'c', data: since},
        );
        expect(orders(state)).toEqual(['9 8 7']);
    });

    it('ignore late copies of a post that the user has deleted', () => {
        // The post is first marked as deleted and then removed completely, yet later copies must
        // still be recognised as outdated.
        const state = apply(
            undefined,
            ...recent,
            {type: 'POST_DELETED', data: post(7)},
            {type: 'POST_REMOVED', data: post(7)},
        );
        expect(orders(apply(state, created(post(7))))).toEqual(['9 8']);
        // The page is not rejected as a whole: 10 is added, and only the removed post 7 is left
        // out.
        expect(orders(apply(state, ...load([10, 9, 8, 7], {recent: true})))).toEqual(['10 9 8']);
    });

    it('begin with the first post of an empty channel', () => {
        // Even an empty page makes the channel count as loaded, so that the first post has a block
        // to join.
        const empty = apply(undefined, ...load([], {recent: true, oldest: true}));
        const since: Action = {type: 'RECEIVED_POSTS_SINCE', channelId: 'c', data: page(1)};
        expect(orders(apply(empty, {type: 'RECEIVED_POSTS', data: page(1)}, since))).toEqual(['1']);
        // Post 2 arrives as an event before the response with post 1, which is then sorted below
        // it.
        const answered = apply(empty, created(post(2)), {type: 'RECEIVED_POSTS', data: page(1)}, since);
        expect(orders(answered)).toEqual(['2 1']);
    });

    it('ignore replies in collapsed threads, and posts of channels that were not loaded', () => {
        const reply = post(10, {root_id: '9'});
        const collapsed: Action = {type: 'RECEIVED_NEW_POST', data: reply, features: {collapsedThreadsEnabled: true}};
        // The reply is listed in its thread only. The post of the other channel must not create a
        // block, because nothing of that channel was loaded.
        const state = apply(undefined, ...recent, collapsed, created(post(11, {channel_id: 'other'})));
        expect(state.postsInThread.get('9')).toEqual(['10']);
        expect(orders(state)).toEqual(['9 8 7']);
        expect(state.postsInChannel.other).toBeUndefined();
    });
});

describe('a thread', () => {
    const root = post(1);
    const reply = post(2, {root_id: '1'});
    const foundReply = post(3, {root_id: '1'});
    // Reply 2 arrives as a new post and is listed in the channel, while reply 3 is only stored, as
    // if found by a search. The cases below expect both to go with their root.
    const state = apply(
        undefined,
        ...load([1], {recent: true}),
        created(reply),
        {type: 'RECEIVED_POSTS', data: {posts: [foundReply]}},
        {type: 'RECEIVED_REACTION', data: {user_id: 'u', post_id: '1', emoji_name: 'x'}},
    );

    // The last two columns are the ids left in the table and the order left in the channel.
    it.each<[string, Action, string[], string]>([
        ['keeps a deleted root without its replies', {type: 'POST_DELETED', data: root}, ['1'], '1'],
        ['keeps a deleted reply', {type: 'POST_DELETED', data: reply}, ['1', '2', '3'], '2 1'],
        ['is removed with its root', {type: 'POST_REMOVED', data: root}, [], ''],
    ])('%s', (_, action, stored, order) => {
        const next = apply(state, action);
        expect(next.posts.keys().sort()).toEqual(stored);
        // A removed root leaves an empty block, shown as an empty string, and not a channel
        // without blocks.
        expect(orders(next)).toEqual([order]);
        // The thread's entry survives only if a reply was deleted. Deleting the root leaves one
        // stored post, and removing it leaves none, so in both cases the entry goes.
        expect(next.postsInThread.has('1')).toBe(action.type === 'POST_DELETED' && stored.length > 1);
    });

    it('is removed with its channel, unless that is archived and readable', () => {
        const leave = (viewArchivedChannels: boolean): Action => ({
            type: 'RECEIVED_CHANNEL_DELETED',
            data: {id: 'c', viewArchivedChannels},
        });
        // With readable archived channels nothing changes, not even the identity of the state.
        expect(apply(state, leave(true))).toBe(state);
        const {posts: left, postsInChannel, postsInThread} = apply(state, leave(false));
        expect([left.size, postsInChannel, postsInThread.size]).toEqual([0, {}, 0]);
    });

    it('is followed before its root arrives', () => {
        const follow: Action = {type: 'FOLLOW_CHANGED_THREAD', data: {id: '5', team_id: 't', following: true}};
        // The received post has no `is_following`, so the value must have been remembered from the
        // action that came before it.
        expect(apply(state, follow, received(post(5))).posts.get('5')).toEqual(post(5, {is_following: true}));
    });
});

it('moves through the history of the last hundred messages', () => {
    // Writes the messages '0' to '100', one more than the history holds, so '0' is dropped and '1'
    // becomes the first.
    const written = Array.from({length: 101}, (_, n): Action => ({type: 'ADD_MESSAGE_INTO_HISTORY', data: `${n}`}));
    const back: Action = {type: 'MOVE_HISTORY_INDEX_BACK', data: 'post'};
    const forward: Action = {type: 'MOVE_HISTORY_INDEX_FORWARD', data: 'post'};
    // The index for posts starts at 100, one past the last message. It goes to 99, 98, 99, 100,
    // stays at 100 on the third step forward, and ends at 99.
    const state = apply(undefined, ...written, back, back, forward, forward, forward, back);
    const {messages, index} = state.messagesHistory;
    // Only the index for posts has moved. Comments have an index of their own, still at 100.
    expect([messages?.length, messages?.[0], index]).toEqual([100, '1', {post: 99, comment: 100}]);
    const getMessage = (type: MessageType) =>
        makeGetMessageInHistoryItem(type)({entities: {posts: state}} as GlobalState);
    // Index 99 is the last message, '100'. Index 100 lies past the end and gives an empty text.
    expect([getMessage('post'), getMessage('comment')]).toEqual(['100', '']);
});
