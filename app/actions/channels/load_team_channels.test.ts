/*
 * Runs the loading of a team's channels, and the opening, switching and leaving that build on it,
 * against a chat server whose data the tests can change directly. A test signs a user in,
 * dispatches actions and compares the resulting store, the requests sent or the server's own maps.
 * What the server knows before sign-in reaches the app with its first load; what changes later
 * reaches it through a further load. Background work is not part of a load's promise, so checks on
 * it wait for the traffic to settle first.
 */
import {setTimeout as sleep} from 'node:timers/promises';
import {expect, it, vi} from 'vitest';
import {leaveChannel} from '@/actions/channels/leave_channel';
import {checkTeamChannels, loadChannelsForTeam} from '@/actions/channels/load_team_channels';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {createPost} from '@/actions/posts/send_post';
import {openTeam} from '@/actions/teams/open_team';
import {selectTeam} from '@/actions/teams/switch_team';
import type {GroupRecord} from '@/model/groups';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getPostIdsInChannel} from '@/store/selectors/posts/posts';
import {byName} from '../../../server/chat/by_name';
import * as members from '../../../server/chat/rules/channels/channel_members';
import {archiveChannel, createChannel} from '../../../server/chat/rules/channels/channels';
import {startChat} from '../../../test/support/chat';
import {meanwhile} from '../../../test/support/meanwhile';
import * as support from '../../../test/support/open_team';
import {watchTraffic} from '../../../test/support/traffic';

const chat = await startChat();
const {controls} = chat;
const {db} = chat.chat;
const {channel, team, user} = byName(chat.chat);
/**
 * The route as `controls` knows it, with placeholders for the ids, so a failure or a hold applies
 * to whichever team is loaded next.
 */
const CHANNELS = 'GET /users/:id/teams/:id/channels';

async function open(username: string) {
    const app = await support.openTeam(chat, username);
    return {
        ...app,
        channelNamed(name: string) {
            const channel = getAllChannels(app.getState())[app.idOf(name)];
            if (!channel) {
                throw new Error(`No channel "${name}"`);
            }
            return channel;
        },
        // Reads the membership in the app's store, which can differ from the server's until a
        // request has been answered.
        isMember: (name: string) => getMyChannelMember(app.getState(), app.idOf(name)) !== undefined,
    };
}

it('retries three times, and opens a stored channel if the team cannot be loaded', async () => {
    const ada = await open('ada');
    const beta = team('beta').id;
    // Four failures use up the first attempt and its three retries, so the load ends in an error.
    // With three failures, the fourth attempt gets through.
    controls.fail(CHANNELS, 500, 4);
    expect((await ada.dispatch(loadChannelsForTeam(beta))).error).toBeTruthy();
    // This load also stores beta's channels. The last part of the test needs them: there, all four
    // attempts fail again, and the team opens with what is stored.
    controls.fail(CHANNELS, 500, 3);
    expect((await ada.dispatch(loadChannelsForTeam(beta))).data?.channels).not.toEqual([]);
    ada.dispatch(selectTeam(beta));
    controls.fail(CHANNELS, 500, 4);
    expect((await ada.dispatch(openTeam(beta))).error).toBeTruthy();
    expect(ada.getPlace()).toBe('beta/town-square');
});

it('loads the posts of two unread channels once each, although one is opened meanwhile', async () => {
    const ben = await open('ben');
    await ben.dispatch(createPost({channel_id: ben.idOf('town-square'), message: 'Good morning'}));
    // Signs in without opening a team, so that the traffic is watched from before the first
    // channel request.
    const ada = await chat.signIn('ada');
    const traffic = watchTraffic(ada);
    ada.dispatch(selectTeam(ben.teamId));
    await ada.dispatch(openTeam(ben.teamId));
    await traffic.settle();
    // The opened channel is unread as well, so both its opening and the loading of unread channels
    // want its posts. Without sharing that request, there would be three.
    expect(traffic.take().requests.filter(request => request === 'GET /channels/:id/posts')).toHaveLength(2);
});

it('keeps a channel that the user opened while the team was loading', async () => {
    const ada = await open('ada');
    const planning = ada.idOf('planning');
    // The answer is held back until the user's own switch is complete. The opening then goes on
    // with a channel already chosen, and must not replace it.
    controls.hold(CHANNELS);
    const opening = ada.dispatch(openTeam(ada.teamId));
    await ada.dispatch(handleSelectChannel(planning));
    controls.release(CHANNELS);
    await opening;
    expect(ada.getState().views.channel.keepChannelIdAsUnread).toEqual({id: planning, hadMentions: true});
});

it('with skipDispatch, loads posts and profiles but does not store the channels', async () => {
    const ada = await open('ada');
    const before = ada.getState().entities.channels;
    const {data} = await ada.dispatch(loadChannelsForTeam(ada.teamId, true));
    // Groups, sidebar users and unread posts are loaded without being awaited, so their requests
    // may start after the load has resolved.
    await ada.settle();
    expect(data?.channelMembers).toHaveLength(Object.keys(before.myMembers).length);
    // Compares by reference: even an action that stored equal channels in a new object would fail
    // here.
    expect(ada.getState().entities.channels).toBe(before);
    const {requests} = ada.take();
    expect(requests).toEqual(expect.arrayContaining(['GET /groups?since', 'POST /users/status/ids']));
    // With `skipDispatch`, the list of role names stays empty and no roles are requested, because
    // the caller loads them.
    expect(requests).not.toContain('POST /roles/names');
});

it('switches to another channel before it leaves the current one', async () => {
    const ben = await open('ben');
    await ben.dispatch(handleSelectChannel(ben.idOf('planning')));
    await ben.dispatch(leaveChannel(ben.channelNamed('off-topic')));
    expect(ben.getPlace()).toBe('alpha/planning');

    const planning = ben.channelNamed('planning');
    controls.fail('DELETE /channels/:id/members/:user');
    expect((await ben.dispatch(leaveChannel(planning))).error).toBeTruthy();
    // The app has moved to town-square although the request failed, so the switch does not depend
    // on the answer. The membership stays until the server confirms the leave.
    expect([ben.getPlace(), ben.isMember('planning')]).toEqual(['alpha/town-square', true]);
    expect(await ben.dispatch(leaveChannel(planning))).toEqual({data: true});
    expect(db.channelMembers.get(planning.id)?.has(user('ben').id)).toBe(false);
});

it('leaves the channel that would be selected by default', async () => {
    members.joinChannel(chat.chat, user('gil'), channel('budget'));
    const gil = await open('gil');
    expect(gil.getPlace()).toBe('alpha/budget');
    await gil.dispatch(leaveChannel(gil.channelNamed('budget')));
    // Budget is also the channel that opening the team selects for gil. The next one has to be
    // picked with budget left out, or he would return to the channel he is leaving.
    expect(gil.getPlace()).toBe('alpha/planning');
});

it.each([
    [true, ['linked']],
    [false, ['linked', 'free']],
])('loads the groups of a team, group-constrained: %s', async (group_constrained, expected) => {
    // Both groups can be mentioned, so only the link to the team tells them apart: a constrained
    // team gets `linked` alone, any other team gets both.
    const group = (id: string): GroupRecord => ({id, name: id, display_name: id, allow_reference: true, delete_at: 0});
    db.groups = new Map(['linked', 'free'].map(id => [id, group(id)]));
    db.groupTeams = [{group_id: 'linked', team_id: team('alpha').id}];
    // Changes the server's team record in place, before ada signs in and loads it.
    Object.assign(team('alpha'), {group_constrained});
    const ada = await open('ada');
    expect(Object.keys(ada.getState().entities.groups.groups)).toEqual(expected);
});

it('removes the notifications of read channels, but none that arrived during the request', async () => {
    const ada = await open('ada');
    const close = vi.fn();
    const notify = (message: string) => ({
        data: {channel_id: ada.idOf('off-topic'), shown_at: Date.now()},
        close: () => close(message),
    });
    // The stub returns this same array each time, so a notification pushed during the request is
    // found by the cleanup after it.
    const shown = [notify('read elsewhere')];
    vi.stubGlobal('navigator', {serviceWorker: {getRegistration: async () => ({getNotifications: async () => shown})}});
    // The load notes its time when it starts, and that time separates old notifications from new
    // ones. Without the pause, the first one could be stamped with the same millisecond.
    await sleep(2);
    meanwhile(ada, () => shown.push(notify('just arrived')), '/channels/members');
    await ada.dispatch(loadChannelsForTeam(ada.teamId));
    // The cleanup runs in the background and reads `navigator`, so it has to finish before the
    // stub is removed.
    await ada.settle();
    vi.unstubAllGlobals();
    expect(close.mock.calls).toEqual([['read elsewhere']]);
});

it('stores that a channel of another team was archived, also if the app has reconnected since', async () => {
    const ada = await open('ada');
    const beta = team('beta').id;
    const garden = createChannel(chat.chat, user('ada'), {
        team_id: beta,
        type: 'O',
        name: 'garden',
        display_name: 'Garden',
    });
    await ada.dispatch(loadChannelsForTeam(beta));
    archiveChannel(chat.chat, user('ben'), garden);
    // Both times lie after the archiving. Asking only for changes since the last connection would
    // therefore miss it.
    ada.dispatch({type: 'WEBSOCKET_SUCCESS', timestamp: garden.delete_at + 1});
    ada.dispatch({type: 'WEBSOCKET_CLOSED', timestamp: garden.delete_at + 2});
    await ada.dispatch(loadChannelsForTeam(beta));
    // Outdated channels are fetched again after the load has resolved, so this waits for the new
    // state instead of checking at once.
    await ada.until(() => ada.channelNamed('garden').delete_at);
});

it('stores the archived channels of a team that is opened for the first time after a reconnect', async () => {
    const beta = team('beta').id;
    const shed = {team_id: beta, type: 'O', name: 'shed', display_name: 'Shed'} as const;
    // The channel is archived before ada signs in, so her store has no earlier copy that could be
    // found outdated. The load itself must bring it.
    archiveChannel(chat.chat, user('ada'), createChannel(chat.chat, user('ada'), shed));
    const ada = await open('ada');
    ada.dispatch({type: 'WEBSOCKET_SUCCESS', timestamp: Date.now() + 1});
    ada.dispatch({type: 'WEBSOCKET_CLOSED', timestamp: Date.now() + 2});
    await ada.dispatch(loadChannelsForTeam(beta));
    expect(ada.channelNamed('shed').delete_at).toBeGreaterThan(0);
});

it('removes the posts of a channel that the user lost while the app was connecting', async () => {
    const ben = await open('ben');
    const id = ben.idOf('budget');
    await ben.dispatch(createPost({channel_id: id, message: 'We need more money.'}));
    members.leaveChannel(chat.chat, user('ben'), channel('budget'), user('ada'));
    // Ben keeps other channels in the team and has no new one, so this neither leaves the team nor
    // runs a full load. Budget is among the previous ids but not among the received memberships,
    // and is removed as lost.
    await ben.dispatch(checkTeamChannels(ben.teamId));
    expect(getPostIdsInChannel(ben.getState(), id)).toBeNull();
});
