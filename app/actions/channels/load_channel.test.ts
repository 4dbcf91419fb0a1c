/*
 * Runs the loaders of a channel and its membership against a simulated chat server, and checks
 * what reaches the store. One chat serves both tests, which sign in different users and use
 * different channels. The first makes single requests fail, the second changes the membership
 * while requests are running.
 */
import {expect, it} from 'vitest';
import {batchActions} from '@/store/actions';
import {getMyChannelWithMember} from '@/store/selectors/channels/channel_lists';
import {getRoles} from '@/store/selectors/users/roles';
import {byName} from '../../../server/chat/by_name';
import {leaveChannel} from '../../../server/chat/rules/channels/channel_members';
import {startChat} from '../../../test/support/chat';
import {meanwhile} from '../../../test/support/meanwhile';
import {fetchChannelAndMyMember, getChannelAndMyMember} from './load_channel';
import {recordLeaving} from './reconcile_channels';

const {chat, controls, signIn} = await startChat();
const {channel, user} = byName(chat);
const {id} = channel('planning');

it('loads a channel with the membership and its roles, and leaves the store alone when that fails', async () => {
    const ada = await signIn('ada');
    // The membership is requested before the channel, so here the first request succeeds and the
    // second fails. Nothing may be stored from such a half answer.
    controls.fail('GET /channels/:id', 404);
    expect((await ada.dispatch(getChannelAndMyMember(id))).error).toBeTruthy();
    controls.fail('GET /channels/:id/members/:user', 404);
    expect(await ada.dispatch(fetchChannelAndMyMember(id))).toEqual([]);

    const actions = await ada.dispatch(fetchChannelAndMyMember(id));
    // Fetching only returns the actions, so the store changes no earlier than the batch below.
    expect(getMyChannelWithMember(ada.getState(), id)).toBeUndefined();
    ada.dispatch(batchActions(actions));
    const roles = getMyChannelWithMember(ada.getState(), id)?.member.roles.split(' ') ?? [];
    expect(roles.filter(role => role in getRoles(ada.getState()))).toEqual(['channel_user', 'channel_admin']);
});

it('does not store a channel that the user has left during the requests', async () => {
    const ben = await signIn('ben');
    meanwhile(ben, () => {
        leaveChannel(chat, user('ben'), channel('budget'));
        // The recorded leaving makes the loader discard its answers and fetch again, and the
        // repeated request then fails because the server has removed the member.
        ben.dispatch(recordLeaving(channel('budget').id));
    });
    expect((await ben.dispatch(getChannelAndMyMember(channel('budget').id))).error).toBeTruthy();
    expect(getMyChannelWithMember(ben.getState(), channel('budget').id)).toBeUndefined();
});
