/*
 * Checks that the store keeps up with calls when events, loads and joins overlap. The participants
 * join through a bare signalling socket, without the app's own call client, while the signed-in
 * app under test learns of them from its events and loads. All tests share one chat server and
 * mostly one channel, so each has to leave that channel without a call. The last test disables
 * calls there, so it must stay last.
 */
import {expect, it} from 'vitest';
import {getCalls, getJoinedChannelId, isCallsEnabled} from '@/store/selectors/calls';
import {getUser} from '@/store/selectors/users/users';
import {byName} from '../../server/chat/by_name';
import {leaveChannel} from '../../server/chat/rules/channels/channel_members';
import {startChat} from '../../test/support/chat';
import {connect} from '../../test/support/connect';
import {enterChannel} from '../../test/support/enter_channel';
import {meanwhile} from '../../test/support/meanwhile';
import type {TestApp} from '../../test/support/test_app';
import {disableChannelCalls} from './channel_calls';
import {loadCalls} from './load_calls';
import {CallsSignalingSocket} from './signalling_socket';
import {leaveAndJoinWithAlert} from './switch_call';

const chat = await startChat();
const {channel, user} = byName(chat.chat);
const channelId = channel('planning').id;

/** Joins the channel's call. The answer is "ended" if the server refuses. */
async function joinCall({client}: TestApp) {
    const socket = new CallsSignalingSocket(client.getWebSocketUrl(), client.getAuthorizationToken());
    socket.on('open', () => socket.send('join', {channelID: channelId}));
    // Resolves instead of rejecting, and is returned as well, so a test can wait for the server to
    // end a session long after the join.
    const ended = new Promise<string>(resolve => socket.on('error', () => resolve('ended')));
    const joined = new Promise<string>(resolve => socket.on('join', () => resolve('joined')));
    return {socket, ended, answer: await Promise.race([joined, ended])};
}

it('keeps a call that starts while the calls are loaded', async () => {
    const ada = await chat.signIn('ada');
    await connect(ada);
    const hasCall = () => channelId in getCalls(ada.getState());
    let phone: Awaited<ReturnType<typeof joinCall>> | undefined;
    meanwhile(ada, async () => {
        phone = await joinCall(await chat.signIn('ben'));
        // The event must have put the call into the store before the load is over. Otherwise the
        // load could bring the call by itself, and the test would prove nothing.
        await expect.poll(hasCall).toBe(true);
    });
    await ada.dispatch(loadCalls());
    expect(hasCall()).toBe(true);
    // Ben was alone in the call, so closing his socket ends it. The poll also makes sure that the
    // next tests start without a call.
    phone?.socket.close();
    await expect.poll(hasCall).toBe(false);
});

it('keeps that calls were disabled while the calls are loaded', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'budget');
    // Uses the "budget" channel, because calls stay disabled on the server and the other tests
    // need them in "planning".
    meanwhile(ada, () => ada.dispatch(disableChannelCalls(ada.channelId)));
    await ada.dispatch(loadCalls());
    expect(isCallsEnabled(ada.getState())).toBe(false);
});

it('finds the call again if the user has left and rejoined it before the server noticed', async () => {
    const ada = await chat.signIn('ada');
    await connect(ada);
    const getParticipants = () => Object.keys(getCalls(ada.getState())[channelId]?.participants ?? {});
    const userId = user('ada').id;
    const first = await joinCall(ada);
    await expect.poll(getParticipants).toEqual([userId]);
    // Removes Ada from the store as leaving would, while her first socket stays open. The server
    // still has the call and announces no new one, so the second join has to bring it back.
    ada.dispatch({type: 'RECEIVED_LEFT_CALL', data: {channelId, userId}});
    const second = await joinCall(ada);
    await expect.poll(getParticipants).toEqual([userId]);
    first.socket.close();
    second.socket.close();
});

it('forgets that a participant was talking when they join again, and after missed events', async () => {
    const ada = await chat.signIn('ada');
    await connect(ada);
    const silent: unknown[] = [];
    ada.events.on('custom_com.halvane.calls_user_voice_off', event => silent.push(event));
    const phone = await joinCall(await chat.signIn('ben'));
    const ben = {channelId, userId: user('ben').id};
    // Ben never talked, so this entry comes from his joining alone.
    await expect.poll(() => silent).toEqual([ben]);
    ada.dispatch({type: 'RECEIVED_MYSELF_JOINED_CALL', data: channelId});
    // Without resuming, the events of the gap are lost. Ben's phone stays connected, so the second
    // entry must come from catching up, not from another join.
    chat.controls.refuseResuming(true);
    chat.controls.dropSockets('ada');
    await expect.poll(() => silent).toEqual([ben, ben]);
    // The controls belong to the shared chat, so the setting is undone for the tests that follow.
    chat.controls.refuseResuming(false);
    phone.socket.close();
});

it('keeps the user in their call if the other one ends before they agree to switch', async () => {
    const ada = await chat.signIn('ada');
    await connect(ada);
    const phone = await joinCall(await chat.signIn('ben'));
    await ada.until(state => getCalls(state)[channelId]);
    const joined = channel('budget').id;
    // Only the store is told that Ada is in this call; no socket is opened for it.
    ada.dispatch({type: 'RECEIVED_MYSELF_JOINED_CALL', data: joined});
    // Stands in for the dialog: the other call ends while the question is open, and the answer is
    // yes only once Ada's store has lost that call.
    ada.services.ask = async () => {
        phone.socket.close();
        await ada.until(state => !getCalls(state)[channelId]);
        return true;
    };
    await ada.dispatch(leaveAndJoinWithAlert(channelId));
    expect(getJoinedChannelId(ada.getState())).toBe(joined);
    expect(ada.told).toEqual(['mobile.calls.ended']);
});

it('every member of a channel sees who is in its call', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const ben = await chat.signIn('ben');
    await connect(ada);
    // Gives "ben" for a muted participant and "ben talks" for an unmuted one. Names come from the
    // server's database, so this does not show whether the app has loaded the user.
    const see = ({getState}: TestApp) =>
        Object.values(getCalls(getState())[channelId]?.participants ?? {}).map(
            ({id, muted}) => `${chat.chat.db.users.get(id)?.username}${muted ? '' : ' talks'}`,
        );

    const phone = await joinCall(ben);
    phone.socket.send('unmute');
    await expect.poll(() => see(ada)).toEqual(['ben talks']);
    const gil = await chat.signIn('gil');
    // Gil connects after the call began, so no start event reaches him. With both requests
    // failing, he can see the call and Ben's profile only if the app asks again.
    chat.controls.fail('GET /plugins/com.halvane.calls/channels', 503);
    chat.controls.fail('POST /users/ids', 503);
    await connect(gil);
    await expect.poll(() => see(gil)).toEqual(['ben talks']);
    await gil.until(state => getUser(state, user('ben').id));

    // On another device, the user takes the other's place.
    const tablet = await joinCall(ben);
    await phone.ended;
    // The new session starts muted, so " talks" must disappear along with the old one.
    await expect.poll(() => see(ada)).toEqual(['ben']);
    leaveChannel(chat.chat, user('ben'), channel('planning'), user('ada'));
    await tablet.ended;
    await expect.poll(() => see(ada)).toEqual([]);

    await ada.dispatch(disableChannelCalls(channelId));
    expect(isCallsEnabled(ada.getState())).toBe(false);
    // Gil is still a member of the channel, so the refusal is due to the disabled calls.
    expect((await joinCall(gil)).answer).toBe('ended');
});
