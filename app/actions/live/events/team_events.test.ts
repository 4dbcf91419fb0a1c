/*
 * Changes team memberships in a simulated chat and checks what connected clients make of the
 * resulting live events. Each test signs in a different user and connects before the change, then
 * waits for the state that the event should bring about. Two tests make a request fail as well, so
 * they pass only if the client asks again.
 */
import {expect, it} from 'vitest';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getMyTeams, getTeamMemberships} from '@/store/selectors/teams';
import {getRoles} from '@/store/selectors/users/roles';
import {byName} from '../../../../server/chat/by_name';
import {joinTeam, leaveTeam} from '../../../../server/chat/rules/teams';
import {startChat} from '../../../../test/support/chat';
import {connect} from '../../../../test/support/connect';
import {enterChannel} from '../../../../test/support/enter_channel';
import {watchTraffic} from '../../../../test/support/traffic';

const {chat, controls, signIn} = await startChat();
const {team, user} = byName(chat);

it('adds a team that the user was added to, even if the first request fails', async () => {
    const gil = await signIn('gil');
    await connect(gil);
    // Set before the user joins, so that it hits the request which the event triggers. The team
    // can then arrive only through a repeated load.
    controls.fail('GET /teams/:id', 503);
    joinTeam(chat, user('gil'), team('beta'));
    await gil.until(state => getMyTeams(state).length === 2);
    expect(getMyTeams(gil.getState()).map(({name}) => name)).toEqual(['alpha', 'beta']);
});

it("stores the user's new role in a team with its permissions, even if the first request fails", async () => {
    const ben = await signIn('ben');
    await connect(ben);
    const {id} = team('alpha');
    const member = {...getTeamMemberships(ben.getState())[id], roles: 'team_user team_admin'};
    controls.fail('POST /roles/names', 503);
    // The membership in the chat itself stays as it was, so the new role can reach the store only
    // through this event. The member travels as a JSON string, although the handler reads an
    // object.
    controls.sendEvent('memberrole_updated', {member: JSON.stringify(member)}, {user_id: user('ben').id});
    await ben.until(state => getRoles(state).team_admin);
    expect(getTeamMemberships(ben.getState())[id]?.roles).toBe(member.roles);
});

it('loads no channels of a team that the user is removed from, and reports the removal once', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await connect(ada);
    const {settle, take} = watchTraffic(ada);
    const reported: string[] = [];
    ada.events.on('removed_from_channel', name => reported.push(name));
    await settle();
    // Discards the requests made while connecting, so that the next take returns only what the
    // removal caused.
    take();
    leaveTeam(chat, user('ada'), team('alpha'));
    await ada.until(state => getCurrentTeamId(state) === team('beta').id);
    await settle();
    // This one request shows that the whole team is gone, so the handler for the lost channel
    // neither reloads the channel nor reports it. The single message comes from the loss of the
    // team.
    expect(take().requests).toEqual(['GET /users/me/teams/members']);
    expect([reported, ada.told]).toEqual([[], [expect.objectContaining({title: 'mobile.user_removed.title'})]]);
});
