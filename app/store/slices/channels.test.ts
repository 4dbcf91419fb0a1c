/*
 * Folds lists of actions over the channels reducer and compares the resulting state with what is
 * expected. The tests share `state`, in which the user belongs to a public, a private and a direct
 * channel, and add actions of their own to it. The order of the actions stands for the order of
 * arrival, so late, repeated and outdated responses are written as plain lists. The posts in them
 * have small numbers as times, which decide whether a post or a response is newer.
 */
import {describe, expect, it} from 'vitest';
import type {ChannelMemberRecord, ChannelRecord, ChannelType} from '@/model/channels/types';
import type {ChannelsState} from '@/store/state';
import type {Action} from '../actions';
import {channels} from './channels';

/**
 * With an undefined state, the slices start from their initial values. `reduce` also passes an
 * index and the array, which `channels` doesn't take.
 */
const run = (state: ChannelsState | undefined, ...actions: Action[]) =>
    actions.reduce<ChannelsState | undefined>(channels, state) as ChannelsState;

/**
 * Fields that aren't given, such as `update_at`, are undefined. Comparisons with them are false,
 * so a received record then replaces the stored one instead of counting as older.
 */
const channel = (id: string, type: ChannelType = 'O', fields: Partial<ChannelRecord> = {}) =>
    ({
        id,
        type,
        team_id: type === 'D' ? '' : 't',
        display_name: id,
        total_msg_count: 10,
        total_msg_count_root: 6,
        ...fields,
    }) as ChannelRecord;

/**
 * With the totals of `channel`, 10 - 7 = 3 posts are unread, and 6 - 4 = 2 of them are root posts.
 */
const member = (channel_id: string) =>
    ({
        channel_id,
        user_id: 'me',
        msg_count: 7,
        msg_count_root: 4,
        mention_count: 2,
        mention_count_root: 1,
    }) as ChannelMemberRecord;

/**
 * The public channel needs a `last_post_at`, because the reducer passes the stored time to
 * `Math.max`, which returns NaN for undefined.
 */
const all = [channel('public', 'O', {last_post_at: 0}), channel('private', 'P'), channel('direct', 'D')];
const ids = all.map(({id}) => id);
const loaded: Action = {
    type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS',
    data: {channels: all, channelMembers: ids.map(member), teamId: 't'},
};
/**
 * The second action is needed because `membersInChannel` doesn't handle the first one and would
 * stay empty.
 */
const state = run(undefined, loaded, {type: 'RECEIVED_MY_CHANNEL_MEMBERS', data: ids.map(member)});

it('receives 10,000 channels at once without a delay', () => {
    // All of these share the team `t`, so copying a map or set once per channel would take
    // quadratic time.
    const data = Array.from({length: 10_000}, (_, index) => channel(String(index)));
    expect(Object.keys(run(undefined, {type: 'RECEIVED_CHANNELS', data}).channels)).toHaveLength(data.length);
});

describe('the post counts of a channel', () => {
    // The id is derived from the time, so two calls with the same time report the same post twice.
    const post = (time: number, isRoot = true, mentionsUser = false): Action => ({
        type: 'POSTS_COUNTED',
        data: {channelId: 'public', posts: [{id: String(time), time, isRoot, mentionsUser}]},
    });
    // The difference of 4 keeps the number of replies constant: 10 posts have 6 roots, 11 have 7,
    // and 12 have 8.
    const answer = (last_post_at: number, total: number): Action => ({
        type: 'RECEIVED_CHANNEL',
        data: channel('public', 'O', {last_post_at, total_msg_count: total, total_msg_count_root: total - 4}),
    });
    // Without `until`, all posts counted so far become read.
    const read = (until?: number): Action => ({type: 'CHANNEL_READ', data: {channelId: 'public', until}});

    // Total posts, total root posts, read posts, read root posts, unread mentions, unread mentions in root posts.
    it.each<[string, Action[], number[]]>([
        ['increase with a reply that mentions the user', [post(20, false, true)], [11, 6, 7, 4, 3, 1]],
        ['include a post only once', [post(20), post(20)], [11, 7, 7, 4, 2, 1]],
        ['include posts that arrive in the wrong order', [post(30), post(20)], [12, 8, 7, 4, 2, 1]],
        ['are replaced by a newer response', [answer(20, 11), post(20, true, true)], [11, 7, 7, 4, 2, 1]],
        [
            'include posts that are newer than the response',
            [post(20), post(30, false), answer(20, 11)],
            [12, 7, 7, 4, 2, 1],
        ],
        ['ignore an older response', [answer(20, 11), answer(10, 10)], [11, 7, 7, 4, 2, 1]],
        ['are all read after the channel was read', [post(20, true, true), read()], [11, 7, 11, 7, 0, 0]],
        ['keep posts unread that are newer than the read time', [post(20), post(30), read(20)], [12, 8, 11, 7, 0, 0]],
        [
            'keep newer posts unread if the response has counted them already',
            [post(20), answer(30, 12), post(30), read(20)],
            [12, 8, 11, 7, 0, 0],
        ],
        ['never make a read post unread again', [post(20), post(30), read(), read(20)], [12, 8, 12, 8, 0, 0]],
    ])('%s', (_, actions, expected) => {
        // Sets the time up to which posts are counted to 10, so that the posts at 20 and 30 are
        // new. Without further actions, the numbers would be 10, 6, 7, 4, 2, 1.
        const after = run(state, answer(10, 10), ...actions);
        const {total_msg_count, total_msg_count_root} = after.channels.public as ChannelRecord;
        const {msg_count, msg_count_root, mention_count, mention_count_root} = after.myMembers
            .public as ChannelMemberRecord;
        expect([
            total_msg_count,
            total_msg_count_root,
            msg_count,
            msg_count_root,
            mention_count,
            mention_count_root,
        ]).toEqual(expected);
    });

    it('set the time of the last view to that of the last read post', () => {
        const seen = (...actions: Action[]) =>
            run(state, answer(10, 10), post(20), post(30), ...actions).myMembers.public?.last_viewed_at;
        // Without a time, the channel's last post at 30 counts. The read up to 20 that follows in
        // the last case can't move the time back.
        expect([seen(read(20)), seen(read()), seen(read(), read(20))]).toEqual([20, 30, 30]);
    });

    it('remember the last hundred posts', () => {
        // The times run from 20 to 169. The posts from 70 on are remembered, and everything up to
        // 69 counts as included.
        const later = Array.from({length: 150}, (_, index) => post(20 + index));
        const after = run(state, answer(10, 10), ...later);
        expect(after.countedPosts.public?.recent).toHaveLength(100);
        // The post at 21 is no longer remembered, but lies before 69 and so isn't counted again.
        // The response includes 151 posts up to 160, and the nine from 161 to 169 are added: 151 +
        // 9 = 160.
        expect(run(after, post(21), answer(160, 151)).channels.public?.total_msg_count).toBe(160);
    });
});

it.each([
    ['public', 'O', true],
    ['private', 'P', false],
    ['direct', 'D', true],
])('removes the membership in a %s channel that the user leaves, and a private channel itself', (id, type, stays) => {
    const team_id = type === 'D' ? '' : 't';
    const after = run(state, {type: 'LEAVE_CHANNEL', data: {id, type, team_id, user_id: 'me'}});
    expect(after.myMembers[id]).toBeUndefined();
    // Just the user is removed from the map of members, so an empty map remains for the channel.
    expect(after.membersInChannel[id]).toEqual({});
    expect(id in after.channels).toBe(stays);
    // The direct channel is listed under the empty team id. For the private one, the set of `t`
    // still exists because it holds the public channel, so `has` returns false rather than
    // undefined.
    expect(after.channelsInTeam[team_id]?.has(id)).toBe(stays);
});

it('removes the memberships in a team that are missing in a complete response', () => {
    // The direct channel isn't listed, so its membership has to survive although the responses
    // don't contain it.
    const teamChannels = ['public', 'private'];
    const synced = run(state, {
        type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS',
        data: {channels: [], channelMembers: [member('public')], sync: true, teamChannels},
    });
    expect(Object.keys(synced.myMembers)).toEqual(['public', 'direct']);

    // `remove` does the same for this action. `membersInChannel` also needs `currentUserId` to
    // know whose membership to drop.
    const reloaded = run(state, {
        type: 'RECEIVED_MY_CHANNEL_MEMBERS',
        data: [member('public')],
        remove: teamChannels,
        currentUserId: 'me',
    });
    expect(Object.keys(reloaded.myMembers)).toEqual(['public', 'direct']);
    expect(reloaded.membersInChannel).toMatchObject({public: {me: {}}, private: {}, direct: {me: {}}});
    // `toMatchObject` accepts additional keys, so the empty map needs an exact comparison.
    expect(reloaded.membersInChannel.private).toEqual({});
});

it('keeps the name of a direct channel, which the server sends without one', () => {
    // The new header shows that the rest of the received record is still used.
    const unnamed = channel('direct', 'D', {display_name: '', header: 'new'});
    const after = run(state, {type: 'RECEIVED_CHANNELS', data: [unnamed]});
    expect(after.channels.direct).toMatchObject({display_name: 'direct', header: 'new'});
});

it('keeps the newer record of a channel when an older one arrives', () => {
    const answer = channel('public', 'O', {update_at: 1, last_post_at: 1});
    const after = run(state, {type: 'RECEIVED_CHANNEL', data: {...answer, update_at: 2, display_name: 'New'}});
    // The stored `update_at` of 2 is greater than 1, so just the counts are taken from the older
    // record, and these are equal here.
    expect(run(after, {type: 'RECEIVED_CHANNELS', data: [answer]}).channels).toEqual(after.channels);
    expect(after.channels.public?.display_name).toBe('New');
});

it('keeps a channel archived when an older record arrives', () => {
    const answer = channel('public', 'O', {update_at: 1, delete_at: 0});
    // Archiving raises `update_at` to 2 as well. Without that, the last action, with its
    // `update_at` of 1, would set `delete_at` back to 0.
    const after = run(
        state,
        {type: 'RECEIVED_CHANNEL', data: answer},
        {type: 'RECEIVED_CHANNEL_DELETED', data: {id: 'public', deleteAt: 2, team_id: 't', viewArchivedChannels: true}},
        {type: 'RECEIVED_CHANNELS', data: [answer]},
    );
    expect(after.channels.public?.delete_at).toBe(2);
});

it('returns the same state when nothing has changed', () => {
    const counts = {group_id: 'g', channel_member_count: 3, channel_member_timezones_count: 2};
    // The clones share no objects with the state, so it can stay the same only if values are
    // compared by content.
    const again = (): Action[] =>
        structuredClone<Action[]>([
            loaded,
            {type: 'RECEIVED_CHANNEL', data: all[0] as ChannelRecord},
            {type: 'RECEIVED_MY_CHANNEL_MEMBERS', data: ids.map(member), remove: ids, currentUserId: 'me'},
            {
                type: 'RECEIVED_CHANNEL_MEMBER_COUNTS_BY_GROUP',
                data: {channelId: 'public', memberCounts: [counts]},
            },
        ]);
    // The first round still changes something: it adds the member counts by group, which `state`
    // lacks.
    const known = run(state, ...again());
    expect(run(known, ...again())).toBe(known);
});
