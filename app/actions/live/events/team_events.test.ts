import {expect, it} from 'vitest';
import {getMyTeams} from '@/store/selectors/teams';
import {byName} from '../../../../server/chat/by_name';
import {joinTeam} from '../../../../server/chat/rules/teams';
import {startChat} from '../../../../test/support/chat';
import {connect} from '../../../../test/support/connect';

const {chat, controls, signIn} = await startChat();
const {team, user} = byName(chat);

it('adds a team that the user was added to, even if the first request fails', async () => {
    const gil = await signIn('gil');
    await connect(gil);
    controls.fail('GET /teams/:id', 503);
    joinTeam(chat, user('gil'), team('beta'));
    await gil.until(state => getMyTeams(state).length === 2);
    expect(getMyTeams(gil.getState()).map(({name}) => name)).toEqual(['alpha', 'beta']);
});
