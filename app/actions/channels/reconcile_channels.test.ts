import {expect, it} from 'vitest';
import {loadChannelsForTeam} from '@/actions/teams/load_team_channels';
import type {Action} from '@/store/actions';
import {getMyChannelMemberships} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import {byName} from '../../../server/chat/by_name';
import * as members from '../../../server/chat/rules/channels/channel_members';
import {channel as aChannel, member as aMember, run, signedIn} from '../../../test/support/channels';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {meanwhile} from '../../../test/support/meanwhile';
import {joinChannel} from './join_channel';
import {leaveChannel} from './leave_channel';
import {getChannelByName} from './load_channel';
import {readRecords} from './reading_records';
import {reconcile} from './reconcile_channels';

const {chat, signIn} = await startChat();
const {user, channel} = byName(chat);

it('takes over what the user is in, except for what changes while the answer is on its way', async () => {
    members.joinChannel(chat, user('ada'), channel('budget'));
    members.joinChannel(chat, user('ada'), channel('off-topic'));
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await ada.dispatch(getChannelByName(ada.teamId, 'books'));
    members.leaveChannel(chat, user('ada'), channel('budget'));

    const change = async () => {
        await ada.dispatch(leaveChannel(channel('off-topic')));
        await ada.dispatch(joinChannel(user('ada').id, ada.teamId, '', 'books'));
    };
    meanwhile(ada, change, '/channels/members');
    await ada.dispatch(loadChannelsForTeam(ada.teamId));
    const mine = Object.keys(getMyChannelMemberships(ada.getState()));
    const names = ['planning', 'budget', 'off-topic', 'books'].filter(name => mine.includes(channel(name).id));
    expect(names).toEqual(['planning', 'books']);
    await ada.dispatch(leaveChannel(channel('books')));
});

const mention: Action = {
    type: 'POSTS_COUNTED',
    data: {channelId: 'c', posts: [{id: 'p', time: 20, isRoot: true, mentionsUser: true}]},
};

it.each<[string, (state: GlobalState) => Action[], string[], mentions: number, outdated: string[]]>([
    ['nothing happened', () => [], [], 5, []],
    ['the user was mentioned', () => [mention], [], 3, ['c']],
    ['the user read it', state => readRecords(state, 'c'), [], 0, ['c']],
    ['the server was still being told that the user read it', () => [], ['c'], 2, ['c']],
])('trusts an answer about a channel unless %s', (_, happen, beingRead, mentions, outdated) => {
    const asked = signedIn([aChannel('c')], [aMember('c', 2, 2)]);
    const now = run(asked, ...happen(asked));
    const answer = reconcile(now, 't', {asked, beingRead, members: [aMember('c', 5, 5)]});
    expect(answer).toMatchObject({members: [{mention_count: mentions}], outdated});
});
