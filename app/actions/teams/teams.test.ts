/*
 * Runs the team actions against a chat server started in the test and compares the store before
 * and after. One test follows a team from its founding to its deletion, the other a user who
 * leaves a team and joins it again, each with a failing request on the way where the store's
 * reaction matters.
 */
import {expect, it} from 'vitest';
import {
    getCurrentChannelId,
    getCurrentTeamId,
    getCurrentUserId,
    getMyChannelMemberships,
} from '@/store/selectors/current';
import {getTeam, getTeamByName, getTeamMemberships} from '@/store/selectors/teams';
import {startChat} from '../../../test/support/chat';
import {createTeam, deleteTeam, joinTeam, removeUserFromTeam, selectTeam} from './teams';

const chat = await startChat();

it('founds a team and works in it until it is deleted', async () => {
    const ada = await chat.signIn('ada');
    const {data: team} = await ada.dispatch(createTeam({name: 'gamma', display_name: 'Gamma', type: 'O'}));
    const id = team?.id ?? '';
    expect(getCurrentTeamId(ada.getState())).toBe(id);
    expect(getTeamMemberships(ada.getState())[id]).toMatchObject({roles: 'team_admin team_user', msg_count: 0});
    // `createTeam` starts loading the roles without waiting for them, so the test has to.
    await ada.until(state => state.entities.roles.roles.team_admin);

    const found: unknown[] = [];
    // The listener looks the team up at the moment of the event. A single undefined shows that the
    // event came once, and after the deletion had reached the store.
    ada.events.on('leave_team', () => found.push(getTeam(ada.getState(), id)));
    expect(await ada.dispatch(deleteTeam(id))).toEqual({data: true});
    expect(found).toEqual([undefined]);
});

it('leaves a team with its channels, and comes back', async () => {
    const ben = await chat.signIn('ben');
    const userId = getCurrentUserId(ben.getState());
    const teamId = getTeamByName(ben.getState(), 'alpha')?.id ?? '';
    const [channels, channelMembers] = await Promise.all([
        ben.client.getMyChannels(teamId, false, 0),
        ben.client.getMyChannelMembers(teamId),
    ]);
    ben.dispatch({type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS', data: {channels, channelMembers}});
    ben.dispatch({type: 'SELECT_CHANNEL', data: channels[0]?.id ?? ''});
    await ben.dispatch(selectTeam(teamId));

    const before = ben.getState().entities.channels;
    chat.controls.fail('DELETE /teams/:id/members/:user');
    expect((await ben.dispatch(removeUserFromTeam(teamId, userId))).error).toBeTruthy();
    // `toBe` compares identity: after a refused removal no channel state may have been rebuilt,
    // let alone changed.
    expect(ben.getState().entities.channels).toBe(before);

    await ben.dispatch(removeUserFromTeam(teamId, userId));
    const teamsLeft = Object.keys(getMyChannelMemberships(ben.getState())).map(
        id => ben.getState().entities.channels.channels[id]?.team_id,
    );
    // Direct and group channels have an empty team id and must survive. An empty set would fail
    // too, so at least one has to remain.
    expect(new Set(teamsLeft)).toEqual(new Set(['']));
    expect(getCurrentChannelId(ben.getState())).toBe('');

    chat.controls.fail('POST /teams/:id/members');
    expect((await ben.dispatch(joinTeam(teamId))).error).toBeTruthy();
    expect(ben.getState().requests.teams.joinTeam.status).toBe('failure');
    expect(await ben.dispatch(joinTeam(teamId))).toEqual({data: true});
    expect(ben.getState().requests.teams.joinTeam.status).toBe('success');
});
