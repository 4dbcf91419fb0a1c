/*
 * Checks that three ways of loading the user's memberships agree on the outcome when the server's
 * answer is already out of date on arrival. A wrapped `fetch` holds back the memberships answer
 * while the client leaves one channel and joins another. The store must then follow the answer
 * except where the client itself has moved on.
 */
import {expect, it} from 'vitest';
import {getMyChannelMemberships} from '@/store/selectors/current';
import {byName} from '../../server/chat/by_name';
import * as members from '../../server/chat/rules/channel_members';
import {startChat} from '../../test/support/chat';
import {enterChannel} from '../../test/support/enter_channel';
import {fetchMyChannelsAndMembers, getChannelByName, getMyChannelMembers} from './channel_lookups';
import {joinChannel, leaveChannel} from './channel_membership';
import type {AsyncAction} from './frame';
import {loadChannelsForTeam} from './team_channels';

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
    await ada.dispatch(getChannelByName(ada.teamId, 'books'));
    members.leaveChannel(chat, user('ada'), channel('budget'));

    const {surroundings} = ada.client;
    const {fetch: send = globalThis.fetch} = surroundings;
    // The real request is finished first, so the answer is fixed before anything changes on the
    // client.
    surroundings.fetch = async (url, init) => {
        const answer = await send(url, init);
        if (url.endsWith('/channels/members')) {
            // Restored before the two actions below, so that their own requests and later ones do
            // not pass through this wrapper.
            surroundings.fetch = send;
            await ada.dispatch(leaveChannel(channel('off-topic').id));
            await ada.dispatch(joinChannel(user('ada').id, ada.teamId, '', 'books'));
        }
        return answer;
    };
    await ada.dispatch(fetch(ada.teamId));
    const mine = Object.keys(getMyChannelMemberships(ada.getState()));
    const names = ['planning', 'budget', 'off-topic', 'books'].filter(name => mine.includes(channel(name).id));
    expect(names).toEqual(['planning', 'books']);
    // The three runs share one chat, so the next one has to begin with ada outside `books`.
    await ada.dispatch(leaveChannel(channel('books').id));
});
