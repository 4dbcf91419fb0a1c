import {describe, expect, it} from 'vitest';
import type {ChannelMemberRecord, ChannelRecord, ChannelType} from '@/model/channels/types';
import type {ChannelsState} from '@/store/state';
import type {Action, UnreadChange} from '../actions';
import {channels} from './channels';

const run = (state: ChannelsState | undefined, ...actions: Action[]) =>
    actions.reduce<ChannelsState | undefined>(channels, state) as ChannelsState;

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

const member = (channel_id: string) =>
    ({
        channel_id,
        user_id: 'me',
        msg_count: 7,
        msg_count_root: 4,
        mention_count: 2,
        mention_count_root: 1,
    }) as ChannelMemberRecord;

const all = [channel('public'), channel('private', 'P'), channel('direct', 'D')];
const ids = all.map(({id}) => id);
const loaded: Action = {
    type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS',
    data: {channels: all, channelMembers: ids.map(member), teamId: 't'},
};
const state = run(undefined, loaded, {type: 'RECEIVED_MY_CHANNEL_MEMBERS', data: ids.map(member)});

describe('the counts of a channel', () => {
    const change = (amount: number, amountRoot: number, onlyMentions?: boolean): {data: UnreadChange} => ({
        data: {teamId: 't', channelId: 'public', amount, amountRoot, onlyMentions},
    });

    it.each<[string, Action[], number[]]>([
        [
            "rise with another user's reply",
            [
                {type: 'INCREMENT_TOTAL_MSG_COUNT', ...change(1, 0)},
                {type: 'INCREMENT_UNREAD_MSG_COUNT', ...change(1, 0)},
                {type: 'INCREMENT_UNREAD_MENTION_COUNT', ...change(1, 0)},
            ],
            [11, 6, 7, 4, 3, 1],
        ],
        [
            'take a plain post in a muted channel for seen',
            [
                {type: 'INCREMENT_TOTAL_MSG_COUNT', ...change(1, 1)},
                {type: 'INCREMENT_UNREAD_MSG_COUNT', ...change(1, 1, true)},
            ],
            [11, 7, 8, 5, 2, 1],
        ],
        [
            'leave nothing unread after reading',
            [
                {type: 'DECREMENT_UNREAD_MSG_COUNT', ...change(3, 2)},
                {type: 'DECREMENT_UNREAD_MENTION_COUNT', ...change(5, 1)},
            ],
            [10, 6, 10, 6, 0, 0],
        ],
    ])('%s', (_, actions, expected) => {
        const after = run(state, ...actions);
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
});

it.each([
    ['public', 'O', true],
    ['private', 'P', false],
    ['direct', 'D', true],
])('forgets the membership in a %s channel that was left, and a private channel itself', (id, type, stays) => {
    const team_id = type === 'D' ? '' : 't';
    const after = run(state, {type: 'LEAVE_CHANNEL', data: {id, type, team_id, user_id: 'me'}});
    expect(after.myMembers[id]).toBeUndefined();
    expect(after.membersInChannel[id]).toEqual({});
    expect(id in after.channels).toBe(stays);
    expect(after.channelsInTeam[team_id]?.has(id)).toBe(stays);
});

it("drops the memberships of a team's channels that a complete answer lacks", () => {
    const teamChannels = ['public', 'private'];
    const synced = run(state, {
        type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS',
        data: {channels: [], channelMembers: [member('public')], sync: true, teamChannels},
    });
    expect(Object.keys(synced.myMembers)).toEqual(['public', 'direct']);

    const reloaded = run(state, {
        type: 'RECEIVED_MY_CHANNEL_MEMBERS',
        data: [member('public')],
        remove: teamChannels,
        currentUserId: 'me',
    });
    expect(Object.keys(reloaded.myMembers)).toEqual(['public', 'direct']);
    expect(reloaded.membersInChannel).toMatchObject({public: {me: {}}, private: {}, direct: {me: {}}});
    expect(reloaded.membersInChannel.private).toEqual({});
});

it('keeps the name of a direct channel, which the server sends without one', () => {
    const unnamed = channel('direct', 'D', {display_name: '', header: 'new'});
    const after = run(state, {type: 'RECEIVED_CHANNELS', data: [unnamed]});
    expect(after.channels.direct).toMatchObject({display_name: 'direct', header: 'new'});
});

it('keeps what is newest of a channel, though an older answer comes later', () => {
    const answer = channel('public', 'O', {update_at: 1, last_post_at: 1});
    const renamed = {...answer, update_at: 2, display_name: 'New'};
    const after = run(
        state,
        {type: 'RECEIVED_CHANNEL', data: renamed},
        {
            type: 'INCREMENT_TOTAL_MSG_COUNT',
            data: {channelId: 'public', amount: 1, amountRoot: 0},
        },
        {type: 'RECEIVED_CHANNEL_ACTIVITY', data: {channelId: 'public', time: 3}},
    );
    expect(run(after, {type: 'RECEIVED_CHANNELS', data: [answer]}).channels).toEqual(after.channels);
    expect(after.channels.public).toMatchObject({display_name: 'New', total_msg_count: 11});
});

it('keeps a channel archived, though an answer from before comes later', () => {
    const answer = channel('public', 'O', {update_at: 1, delete_at: 0});
    const after = run(
        state,
        {type: 'RECEIVED_CHANNEL', data: answer},
        {type: 'RECEIVED_CHANNEL_DELETED', data: {id: 'public', deleteAt: 2, team_id: 't', viewArchivedChannels: true}},
        {type: 'RECEIVED_CHANNELS', data: [answer]},
    );
    expect(after.channels.public?.delete_at).toBe(2);
});

it('stays the same when the server sends again what is known', () => {
    const counts = {group_id: 'g', channel_member_count: 3, channel_member_timezones_count: 2};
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
    const known = run(state, ...again());
    expect(run(known, ...again())).toBe(known);
});
