/*
 * Checks in signed-in test apps how the current team, the memberships and the channels in the
 * store follow when a user creates, deletes, leaves, joins or is removed from a team. Some changes
 * come from the app's own actions. Others are made directly in the server's data, so that the app
 * has to find out by loading or over its connection. The tests share one server, and what one of
 * them changes there stays for the next.
 */
import {expect, it, vi} from 'vitest';
import {loadChannelsForTeam} from '@/actions/channels/load_team_channels';
import {loadMe} from '@/actions/session/load_me';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentTeamId, getMyChannelMemberships} from '@/store/selectors/current';
import {getTeam, getTeamMemberships} from '@/store/selectors/teams';
import {createTeam, deleteTeam} from '@/unused/actions/edit_team';
import {byName} from '../../../server/chat/by_name';
import * as teams from '../../../server/chat/rules/teams';
import {createUser} from '../../../server/chat/rules/users/users';
import {PASSWORD} from '../../../server/sample/small';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {openTeam} from '../../../test/support/open_team';
import type {TestApp} from '../../../test/support/test_app';
import {addUserToTeam} from './join_team';
import {removeUserFromTeam} from './leave_team';

const chat = await startChat();
const {team, user} = byName(chat.chat);

it('creates a team, selects it, and selects another one when it is deleted', async () => {
    const ada = await chat.signIn('ada');
    const {data} = await ada.dispatch(createTeam({name: 'gamma', display_name: 'Gamma', type: 'O'}));
    const id = data?.id ?? '';
    expect(getCurrentTeamId(ada.getState())).toBe(id);
    expect(getTeamMemberships(ada.getState())[id]).toMatchObject({roles: 'team_admin team_user', msg_count: 0});
    // The roles of the new membership can arrive later than the team, so the test waits for them
    // before it goes on.
    await ada.until(state => state.entities.roles.roles.team_admin);

    expect(await ada.dispatch(deleteTeam(id))).toEqual({data: true});
    expect(getTeam(ada.getState(), id)).toBeUndefined();
    expect(getCurrentTeamId(ada.getState())).toBe(team('alpha').id);
});

const getTeamsOfChannels = ({getState}: TestApp) =>
    Object.keys(getMyChannelMemberships(getState())).map(id => getAllChannels(getState())[id]?.team_id);

it('removes the channels of a team that the user leaves, and joins it again', async () => {
    const ben = await openTeam(chat, 'ben');
    const {id} = user('ben');
    const before = ben.getState().entities.channels;
    // The failure is used up by the first request, so the same call succeeds below.
    chat.controls.fail('DELETE /teams/:id/members/:user');
    expect((await ben.dispatch(removeUserFromTeam(ben.teamId, id))).error).toBeTruthy();
    // The identical object shows that a failed request has left the channels in the store
    // untouched.
    expect(ben.getState().entities.channels).toBe(before);

    await ben.dispatch(removeUserFromTeam(ben.teamId, id));
    expect(getTeamsOfChannels(ben)).not.toContain(ben.teamId);
    expect(getCurrentTeamId(ben.getState())).toBe(team('beta').id);
    // Another team is selected, but none of its channels is opened yet.
    expect(getCurrentChannelId(ben.getState())).toBe('');

    await ben.dispatch(addUserToTeam(ben.teamId, id));
    expect(getTeamMemberships(ben.getState())[ben.teamId]).toBeTruthy();
});

it.each<[string, (app: TestApp) => unknown]>([
    ['the app was closed', app => app.dispatch(loadMe())],
    ['the app was not connected yet', connect],
])('selects another team when the user was removed from the current one while %s', async (_, update) => {
    const ada = await openTeam(chat, 'ada');
    // The app isn't connected at this point, so it learns of the removal only through `update`.
    teams.leaveTeam(chat.chat, user('ada'), team('alpha'));
    await update(ada);
    await ada.until(state => getCurrentTeamId(state) === team('beta').id);
    // Puts ada back on the server, since the second case and the next test start in alpha with her
    // again.
    teams.joinTeam(chat.chat, user('ada'), team('alpha'));
});

it('removes the channels of another team from which the user was removed while the app was closed', async () => {
    const ada = await openTeam(chat, 'ada');
    const {id} = team('beta');
    // Makes sure that the store holds channels of beta. Without them, the check after the removal
    // would prove nothing.
    await ada.dispatch(loadChannelsForTeam(id));
    expect(getTeamsOfChannels(ada)).toContain(id);
    teams.leaveTeam(chat.chat, user('ada'), team('beta'));
    await ada.dispatch(loadMe());
    expect(getTeamsOfChannels(ada)).not.toContain(id);
    expect(getCurrentTeamId(ada.getState())).toBe(ada.teamId);
});

it('opens the first team that the user is added to', async () => {
    const eva = createUser(chat.chat, {username: 'eva', password: PASSWORD});
    const app = await chat.signIn('eva');
    await connect(app);
    app.services.leaveTeamsPage = vi.fn();
    teams.joinTeam(chat.chat, eva, team('beta'));
    // The join reaches the app over its connection at some later moment, so the test polls for the
    // call.
    await expect.poll(() => app.services.leaveTeamsPage).toHaveBeenCalled();
    expect(getCurrentTeamId(app.getState())).toBe(team('beta').id);
});
