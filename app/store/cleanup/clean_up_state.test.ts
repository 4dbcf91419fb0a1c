/*
 * Checks what remains of a state after `cleanUpState`, and what `getStateForReset` carries over
 * into a restart. The helpers build lists of actions, and `after` runs them through the reducers
 * on top of a signed-in state, so the tests start from states that the app can reach. A post is
 * named by its age in days, which lets a range of numbers stand both for the posts that are loaded
 * and for those expected to remain. Later actions build on earlier ones, so their order within a
 * case matters.
 */
import {expect, it} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import type {DataRetentionPolicies} from '@/model/server';
import type {UserThreadRecord} from '@/model/threads';
import type {Action} from '@/store/actions';
import {initialState} from '@/store/initial_state';
import {getChannel} from '@/store/selectors/channels/channels';
import {getNewMessages} from '@/store/selectors/channels/unread_counts';
import type {GlobalState} from '@/store/state';
import {channel, member, run, signedIn, user} from '../../../test/support/channels';
import {cleanUpState, getStateForReset} from './clean_up_state';

const now = new Date();
/**
 * Copies `now`, because `setDate` changes the date it is called on; the result is a timestamp.
 * With one `now` for the whole file, a post and a cutoff of the same number of days match to the
 * millisecond.
 */
const daysAgo = (days: number) => new Date(now).setDate(now.getDate() - days);

/** Creates a post whose id is its age in days. */
const post = (age: number, fields: Partial<PostRecord> = {}) =>
    ({id: String(age), channel_id: 'c', root_id: '', create_at: daysAgo(age), update_at: 1, ...fields}) as PostRecord;

/**
 * Both ends are included: `days(1, 3)` gives 1, 2 and 3.
 */
const days = (first: number, last: number) => Array.from({length: last - first + 1}, (_, index) => first + index);
const range = (first: number, last: number) => days(first, last).map(age => post(age));

/**
 * The first action stores the posts, the second lists them as a block of their channel. The list
 * must run from new to old and belong to one channel, since the id of the first post's channel is
 * used for the block. Passing `{}` replaces the default marks, so that the block isn't recent and
 * its posts need another reason to be kept.
 */
const load = (list: PostRecord[], marks: {recent?: boolean; oldest?: boolean} = {recent: true}): Action[] => {
    const data = {order: list.map(({id}) => id), posts: Object.fromEntries(list.map(item => [item.id, item]))};
    return [
        {type: 'RECEIVED_POSTS', data},
        {type: 'RECEIVED_POSTS_IN_CHANNEL', channelId: list[0]?.channel_id ?? '', data, ...marks},
    ];
};

/**
 * The channel becomes part of the id, as in "d5", so that posts of the same age in two channels
 * don't overwrite each other.
 */
const inChannel = (channel_id: string) => (item: PostRecord) => ({...item, id: channel_id + item.id, channel_id});

/**
 * A thread has the id of its root post, and its last reply is as old as that post. The newest
 * posts are therefore also the newest threads.
 */
const follow = (list: PostRecord[]): Action => {
    const threads = list.map(item => ({id: item.id, last_reply_at: item.create_at, post: item}) as UserThreadRecord);
    return {
        type: 'RECEIVED_THREADS',
        data: {threads, team_id: 't', total: 0, total_unread_threads: 0, total_unread_mentions: 0},
    };
};

const retain = (policies: DataRetentionPolicies): Action => ({type: 'RECEIVED_DATA_RETENTION_POLICY', data: policies});

const collapse: Action = {
    type: 'CLIENT_CONFIG_RECEIVED',
    data: {FeatureFlagCollapsedThreads: 'true', CollapsedThreads: 'always_on'},
};

/**
 * Without `failed`, the post counts as being sent. `fields` come last, so they can override the
 * age of 0 days and the channel "c".
 */
const unsent = (id: string, fields: Partial<PostRecord> = {}): Action => ({
    type: 'RECEIVED_NEW_POST',
    data: post(0, {id, pending_post_id: id, ...fields}),
    features: {collapsedThreadsEnabled: Boolean(fields.root_id)},
});

/** The user saw channel "d" and then "c", and never "e". */
const after = (...actions: Action[]): GlobalState =>
    signedIn(
        ['c', 'd', 'e'].map(id => channel(id)),
        [],
        ...['d', 'c'].map(
            (id): Action => ({type: 'SELECT_CHANNEL', data: id, extra: {channel: channel(id), teamId: 't'}}),
        ),
        ...actions,
    );

/**
 * Ids are sorted as text, which puts "10" before "2". `names` sorts the same way, so the two lists
 * can be compared.
 */
const keptPosts = (state: GlobalState) => state.entities.posts.posts.keys().sort();
const names = (list: PostRecord[]) => list.map(({id}) => id).sort();

// Each row has a title, the actions, and exactly the posts that must remain. The limit is 60, so
// of 70 loaded posts 61 to 70 go. A thread whose root was deleted still takes up a place: without
// post 3, 59 threads remain and 61 doesn't move up. A cutoff of `daysAgo(2) - 1` is one
// millisecond older than post 2, which therefore stays. With a duration of 7 days, the post aged 7
// is already gone and 6 is the oldest left.
it.each<[string, Action[], PostRecord[]]>([
    ['the newest posts of a channel', load(range(1, 70)), range(1, 60)],
    [
        'the root posts of listed replies, unless they have expired',
        [
            ...load([post(1, {root_id: '65'}), post(2, {root_id: '69'}), ...range(3, 70)]),
            retain({global: {message_deletion_enabled: true, message_retention_cutoff: daysAgo(67)}}),
        ],
        [...range(1, 60), post(65)],
    ],
    ['no posts of an old block', load(range(1, 5), {}), []],
    ['no posts of a channel that was not viewed lately', load(range(1, 5).map(inChannel('e'))), []],
    [
        'search results',
        [...load(range(1, 2), {}), {type: 'RECEIVED_SEARCH_POSTS', data: {order: ['2'], posts: {}}}],
        [post(2)],
    ],
    [
        'the newest threads that have a root post',
        [...load(range(1, 70), {}), follow(range(1, 70)), {type: 'POST_DELETED', data: post(3)}],
        [post(1), post(2), ...range(4, 60)],
    ],
    [
        'posts that have not expired by the retention policies',
        [
            ...load(range(1, 40)),
            ...load(range(1, 40).map(inChannel('d'))),
            retain({teams: [{team_id: 't', post_duration: 30}], channels: [{channel_id: 'c', post_duration: 7}]}),
        ],
        [...range(1, 6), ...range(1, 29).map(inChannel('d'))],
    ],
    [
        'an expired post that could not be sent',
        [
            ...load(range(1, 4)),
            unsent('failed', {failed: true, create_at: daysAgo(9)}),
            retain({global: {message_deletion_enabled: true, message_retention_cutoff: daysAgo(2) - 1}}),
        ],
        [post(1), post(2), post(9, {id: 'failed'})],
    ],
    [
        'no threads with an expired root post',
        [
            ...load(range(1, 4), {}),
            follow(range(1, 4)),
            retain({global: {message_deletion_enabled: true, message_retention_cutoff: daysAgo(2) - 1}}),
        ],
        range(1, 2),
    ],
    [
        'failed posts and posts that are being sent',
        [...load(range(1, 1)), unsent('sending'), unsent('failed', {failed: true})],
        [post(1), post(0, {id: 'sending'}), post(0, {id: 'failed'})],
    ],
    [
        'the posts of a channel with a failed post, even if it was not viewed lately',
        [...load([inChannel('e')(post(1))]), unsent('failed', {channel_id: 'e', failed: true})],
        [inChannel('e')(post(1)), post(0, {id: 'failed'})],
    ],
    [
        'a failed post of a channel whose posts were not loaded',
        [unsent('failed', {failed: true})],
        [post(0, {id: 'failed'})],
    ],
    [
        'deleted posts only while an answer to them is unsent',
        [
            ...load(range(1, 3)),
            {type: 'COMMENT_DRAFT_CHANGED', rootId: '2', draft: 'Not yet'},
            ...range(1, 2).map((data): Action => ({type: 'POST_DELETED', data})),
        ],
        range(2, 3),
    ],
    [
        'no replies except failed ones, with collapsed threads',
        [collapse, ...load([post(1, {root_id: '2'}), post(2)]), unsent('failed', {root_id: '2', failed: true})],
        [post(2), post(0, {id: 'failed'})],
    ],
])('keeps %s', (_, actions, expected) => {
    const before = after(...actions);
    const state = cleanUpState(before);
    const {posts, threads} = state.entities;
    expect(keptPosts(state)).toEqual(names(expected));
    // Whatever a case keeps, the lists must agree with the stored posts: no channel block or team
    // may list a post that was dropped, and the threads stored must be the ones listed.
    const listed = [
        ...Object.values(posts.postsInChannel).flatMap(blocks => blocks.flatMap(({order}) => order)),
        ...Object.values(threads.threadsInTeam).flat(),
    ];
    expect(listed.filter(id => !posts.posts.has(id))).toEqual([]);
    expect(Object.keys(threads.threads).sort()).toEqual(Object.values(threads.threadsInTeam).flat().sort());
});

it('marks posts that are being sent as failed, unless `keepCurrent` is set', () => {
    const state = after(...load(range(1, 1)), unsent('sending'));
    // Returns whether the post is marked as failed, and which posts are still pending. Both have
    // to change together.
    const describe = (keepCurrent: boolean) => {
        const {posts, pendingPostIds} = cleanUpState(state, keepCurrent).entities.posts;
        return [posts.get('sending')?.failed ?? false, pendingPostIds];
    };
    expect(describe(true)).toEqual([false, ['sending']]);
    expect(describe(false)).toEqual([true, []]);
});

it('keeps all posts of the current channel with `keepCurrent`', () => {
    const state = after(...load(range(1, 70), {recent: true, oldest: true}));
    // Cutting 70 posts down to 60 must also clear `oldest`, because the block then ends at post 60
    // and no longer at the channel's first one.
    const block = (keepCurrent: boolean) => cleanUpState(state, keepCurrent).entities.posts.postsInChannel.c?.[0];
    expect(block(true)).toMatchObject({order: {length: 70}, oldest: true});
    expect(block(false)).toMatchObject({order: {length: 60}, oldest: false});
});

it('ends the list of a channel at a listed post that isn’t stored, so that it is loaded again', () => {
    const state = after(...load(range(1, 5), {recent: true, oldest: true}));
    const {posts} = state.entities;
    // Post 3 is missing from the stored posts but still listed in the block. Posts 4 and 5 are
    // dropped from the list too, as keeping them would hide the gap.
    const damaged = {...posts, posts: posts.posts.delete('3')};
    const {entities} = cleanUpState({...state, entities: {...state.entities, posts: damaged}});
    expect(entities.posts.postsInChannel.c).toEqual([{order: ['1', '2'], recent: true, oldest: false}]);
});

it('shows no line for new messages above those that were seen before the app was closed', () => {
    const state = signedIn(
        [channel('c', 'O', {last_post_at: 20})],
        [member('c', 1)],
        {type: 'SELECT_CHANNEL', data: 'c'},
        {type: 'SET_UNREAD_MSG_COUNT', data: {channelId: 'c', count: 0, viewedAt: 1}},
        {type: 'CHANNEL_READ', data: {channelId: 'c'}},
    );
    const getLine = (of: GlobalState) => getNewMessages(of, 'c').viewedAt;
    // The unread count of the current channel is 0, so a normal cleanup empties the view times and
    // the line falls back to 0. With `keepCurrent` it stays at 1.
    expect([state, cleanUpState(state, true), cleanUpState(state)].map(getLine)).toEqual([1, 1, 0]);
    // Three unseen messages are enough to keep the line, even without `keepCurrent`.
    const unseen = run(state, {type: 'SET_UNREAD_MSG_COUNT', data: {channelId: 'c', count: 3}});
    expect(getLine(cleanUpState(unseen))).toBe(1);
});

it('removes the link previews of removed posts', () => {
    const embeds = [{type: 'opengraph', url: 'https://a.example', data: {title: 'A'}}];
    // All posts share one URL, yet 60 previews are expected: they are stored per post, and only
    // the one of post 61 goes.
    const state = cleanUpState(after(...load(range(1, 61).map(item => ({...item, metadata: {embeds}})))));
    expect(state.entities.posts.openGraph.size).toBe(60);
});

it('applies the retention policies once a day', () => {
    // With a duration of 0, even a post that is one day old has expired.
    const policies = {channels: [{channel_id: 'c', post_duration: 0}]};
    const cleaned = cleanUpState(after(retain(policies), ...load(range(1, 2))));
    expect(keptPosts(cleaned)).toEqual([]);
    // The second cleanup starts from the result of the first, which includes the `general` part
    // returned by `getPostExpiry`. The same posts now survive, although the policy hasn't changed.
    expect(keptPosts(cleanUpState(run(cleaned, ...load(range(1, 2)))))).toEqual(['1', '2']);
});

it('keeps the user, server, team, connection, drafts and recent emoji for a restart without reloading the page', () => {
    const state = after(
        ...load(range(1, 2)),
        {type: 'WEBSOCKET_SUCCESS', timestamp: 1},
        {type: 'LOGIN', data: {url: 'https://chat.example'}},
        {type: 'POST_DRAFT_CHANGED', channelId: 'c', draft: 'Not yet'},
        {type: 'ADD_RECENT_EMOJI', emoji: 'tada'},
    );
    // The third argument is left out, so the channel and its thread aren't kept.
    const {entities, views, requests} = getStateForReset(initialState, state);
    expect(requests.general.websocket.status).toBe('success');
    expect(entities.users.profiles.get('me')?.username).toBe('me');
    expect(entities.general.credentials.url).toBe('https://chat.example');
    expect(entities.teams.currentTeamId).toBe('t');
    // Both loaded posts were sent, so neither is carried over.
    expect(entities.posts).toEqual(initialState.entities.posts);
    expect(views.root.hydrationComplete).toBe(true);
    expect(views.channel.drafts.c?.draft).toBe('Not yet');
    expect(views.recentEmojis).toEqual(['tada']);
});

it('lets the next start open the channel that stays open during a restart', () => {
    // `after` selects "d" and then "c", so "c" comes first in the list of the team. Without
    // `true`, the list would come from the initial state.
    const {views} = getStateForReset(initialState, after(), true);
    expect(views.team.lastChannelForTeam.t?.[0]).toBe('c');
});

it('keeps the name of an open direct channel for a restart', () => {
    // The channel has no display name of its own. "ann" is derived from `ann__me` and the current
    // user "me", so the profile of "ann" has to survive the restart as well.
    const direct = channel('d', 'D', {name: 'ann__me', display_name: ''});
    const state = signedIn([direct], [], {type: 'RECEIVED_PROFILES_LIST', data: [user('ann')]});
    // Makes the direct channel current without dispatching an action. This must happen before the
    // reset, which reads the teammate from the current channel.
    state.entities.channels.currentChannelId = 'd';
    expect(getChannel(getStateForReset(initialState, state, true), 'd')?.display_name).toBe('ann');
});
