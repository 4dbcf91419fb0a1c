/*
 * Checks how memberships loaded from the server are merged with what happened on the device during
 * the request. The first test runs whole loads against a chat started for these tests and makes
 * the user leave one channel and join another meanwhile. The others call reconcile directly on
 * small states built by hand. In all of them the answer may be older than the store, so newer
 * joins, leaves and read counts in the store have to win.
 */
import {expect, it} from 'vitest';
import {loadChannelsForTeam} from '@/actions/channels/load_team_channels';
import type {AsyncAction} from '@/actions/server_call';
import type {Action} from '@/store/actions';
import {getMyChannelMemberships} from '@/store/selectors/current';
import {fetchMyChannelsAndMembers, getMyChannelMembers} from '@/unused/actions/load_my_channels';
import {byName} from '../../../server/chat/by_name';
import * as members from '../../../server/chat/rules/channels/channel_members';
import {channel as aChannel, member as aMember, run, signedIn} from '../../../test/support/channels';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {meanwhile} from '../../../test/support/meanwhile';
import {joinChannel} from './join_channel';
import {leaveChannel} from './leave_channel';
import {getChannelByName} from './load_channel';
import {reconcile} from './reconcile_channels';

const {chat, signIn} = await startChat();
const {user, channel} = byName(chat);

it.each<[string, (teamId: string) => AsyncAction<unknown>]>([
    ['the team with its sidebar', loadChannelsForTeam],
    ['channels and memberships', fetchMyChannelsAndMembers],
    ['memberships alone', getMyChannelMembers],
])('keeps joins and leaves that happen while the app loads %s', async (_, load) => {
    members.joinChannel(chat, user('ada'), channel('budget'));
    members.joinChannel(chat, user('ada'), channel('off-topic'));
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await ada.dispatch(getChannelByName(ada.teamId, 'books'));
    // This leave happens on the server and not through Ada's app. The store still lists budget,
    // and has to drop it because the answer lacks it.
    members.leaveChannel(chat, user('ada'), channel('budget'));

    const change = async () => {
        await ada.dispatch(leaveChannel(channel('off-topic')));
        await ada.dispatch(joinChannel(user('ada').id, {teamId: ada.teamId, channelName: 'books'}));
    };
    meanwhile(ada, change, '/channels/members');
    await ada.dispatch(load(ada.teamId));
    const mine = Object.keys(getMyChannelMemberships(ada.getState()));
    const names = ['planning', 'budget', 'off-topic', 'books'].filter(name => mine.includes(channel(name).id));
    expect(names).toEqual(['planning', 'books']);
    // The cases share one chat, so books is left again to make the next join a real one.
    await ada.dispatch(leaveChannel(channel('books')));
});

const mention: Action = {
    type: 'POSTS_COUNTED',
    data: {channelId: 'c', posts: [{id: 'p', time: 20, isRoot: true, mentionsUser: true}]},
};

// The store has 2 mentions at the request, and the answer says 5. A new mention gives 2 + 1 = 3
// and a reading gives 0, and both stay because the stored read state has changed. In the last row
// it hasn't, so only readIds shows that the 5 may be outdated.
it.each<[string, Action[], string[], mentions: number, outdatedIds: string[]]>([
    ['nothing happened', [], [], 5, []],
    ['the user was mentioned', [mention], [], 3, ['c']],
    ['the user read it', [{type: 'CHANNEL_READ', data: {channelId: 'c'}}], [], 0, ['c']],
    ['the user read it while the request was running', [], ['c'], 2, ['c']],
])('accepts received counts unless %s', (_, happened, readIds, mentions, outdatedIds) => {
    const stateAtRequest = signedIn([aChannel('c')], [aMember('c', 2, 2)]);
    const now = run(stateAtRequest, ...happened);
    const answer = reconcile(now, 't', {stateAtRequest, readIds, leftIds: [], members: [aMember('c', 5, 5)]});
    expect(answer).toMatchObject({members: [{mention_count: mentions}], outdatedIds});
});

it('leaves out a channel that the user has joined and left since the request', () => {
    const state = signedIn([aChannel('c')], []);
    // Neither state has the channel, so leftIds alone tells a channel that was joined and left
    // from one that is new in the answer.
    const answer = {stateAtRequest: state, readIds: [], members: [aMember('c', 0, 0)]};
    expect(reconcile(state, 't', {...answer, leftIds: ['c']}).members).toEqual([]);
    expect(reconcile(state, 't', {...answer, leftIds: []}).members).toHaveLength(1);
});
