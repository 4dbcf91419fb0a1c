/*
 * Tests joining a team against a chat server started for this file: the first attempt is made to
 * fail, the second goes through.
 */
import {expect, it} from 'vitest';
import {getTeam, getTeamMemberships} from '@/store/selectors/teams';
import {byName} from '../../../server/chat/by_name';
import {createTeam} from '../../../server/chat/rules/teams';
import {startChat} from '../../../test/support/chat';
import {joinTeam} from './join_team';

const {chat, controls, signIn} = await startChat();

it('loads a team that the user joins, and stores whether that has failed', async () => {
    // Ben creates the team, so Ada is not yet a member when she joins.
    const {id} = createTeam(chat, byName(chat).user('ben'), {name: 'gamma', display_name: 'Gamma'});
    const ada = await signIn('ada');
    const getStatus = () => ada.getState().requests.teams.joinTeam.status;
    // Affects one request only: the second attempt below succeeds without a reset.
    controls.fail('POST /teams/:id/members');
    expect((await ada.dispatch(joinTeam(id))).error).toBeTruthy();
    expect(getStatus()).toBe('failure');
    await ada.dispatch(joinTeam(id));
    expect(getStatus()).toBe('success');
    expect(getTeam(ada.getState(), id)?.name).toBe('gamma');
    expect(getTeamMemberships(ada.getState())[id]).toBeTruthy();
});
