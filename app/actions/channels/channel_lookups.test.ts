/*
 * Tests how memberships loaded from the server are merged with what happens on the client during
 * the request. The first test goes through the simulated server and looks at which channels remain
 * joined. The second calls `reconcile` directly with two states and a handmade answer, and looks
 * at the unread and mention counts.
 */
import {expect, it} from 'vitest';
import type {AsyncAction} from '@/actions/frame';
import {loadChannelsForTeam} from '@/actions/teams/team_channels';
import type {Action} from '@/store/actions';
import {getMyChannelMemberships} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import {byName} from '../../../server/chat/by_name';
import * as members from '../../../server/chat/rules/channel_members';
import {channel as aChannel, member as aMember, run, signedIn} from '../../../test/support/channels';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {meanwhile} from '../../../test/support/meanwhile';
import {fetchMyChannelsAndMembers, getChannelByName, getMyChannelMembers, reconcile} from './channel_lookups';
import {joinChannel, leaveChannel} from './channel_membership';
import {markChannelAsUnread} from './channel_records';
import {readRecords} from './reading_records';

const {chat, signIn} = await startChat();
const {user, channel} = byName(chat);

it.each<(teamId: string) => AsyncAction<unknown>>([
    fetchMyChannelsAndMembers,
    getMyChannelMembers,
    loadChannelsForTeam,
])('takes over what the user is in, except for what changes while the answer is on its way', async fetch => {
    members.joinChannel(chat, user('ada'), channel('budget'));
    members.joinChannel(chat, user('ada'), channel('off-topic'));
    const ada = await enterChannel(await signIn('ada'), 'planning');
    // Puts `books` in the store without joining it, so that the later join concerns a channel the
    // client knows.
    await ada.dispatch(getChannelByName(ada.teamId, 'books'));
    members.leaveChannel(chat, user('ada'), channel('budget'));

    const change = async () => {
        await ada.dispatch(leaveChannel(channel('off-topic').id));
        await ada.dispatch(joinChannel(user('ada').id, ada.teamId, '', 'books'));
    };
    // Ties the change to the memberships request, which all three loaders make.
    meanwhile(ada, change, '/channels/members');
    await ada.dispatch(fetch(ada.teamId));
    const mine = Object.keys(getMyChannelMemberships(ada.getState()));
    const names = ['planning', 'budget', 'off-topic', 'books'].filter(name => mine.includes(channel(name).id));
    // `budget` goes because the answer lacks it. `off-topic` is in the answer but was left during
    // the wait, and `books` is missing from it but was joined.
    expect(names).toEqual(['planning', 'books']);
    await ada.dispatch(leaveChannel(channel('books').id));
});

/**
 * A new post at time 20 that mentions the user, as the store would record it.
 */
const mention = (state: GlobalState): Action[] => [
    ...markChannelAsUnread(state, 't', 'c', ['me'], true),
    {type: 'RECEIVED_CHANNEL_ACTIVITY', data: {channelId: 'c', time: 20}},
];

// In the first row the answer ends at 15 posts and time 10, so the mention is added: 16 posts, of
// which 13 are read, leaves 3. In the second the answer already has 16 posts and time 20, and
// adding the mention again would give 4. In the third the stored reading wins over the 2 unread of
// the answer.
it.each<[string, (state: GlobalState) => Action[], answer: {total: number; newest: number; unread: number}, number]>([
    ['a mention that the answer lacks', mention, {total: 15, newest: 10, unread: 2}, 3],
    ['a mention that the answer has', mention, {total: 16, newest: 20, unread: 3}, 3],
    ['what was read', state => readRecords(state, 'c'), {total: 15, newest: 10, unread: 2}, 0],
])('counts %s, while it was on its way', (_, happen, {total, newest, unread}, expected) => {
    // Serves both as the state at the time of asking and as the base on which the events are run.
    const asked = signedIn([aChannel('c')], [aMember('c', 2, 2)]);
    const received = {
        channels: [aChannel('c', 'O', {last_post_at: newest, total_msg_count: total})],
        members: [aMember('c', 0, unread, {msg_count: total - unread})],
    };
    const {channels, members} = reconcile(asked, run(asked, ...happen(asked)), 't', received);
    // The read count is checked against the merged total, because the number of unread posts is
    // the difference between the two.
    expect(members).toMatchObject([
        {msg_count: (channels[0]?.total_msg_count ?? 0) - expected, mention_count: expected},
    ]);
});
