import {expect, it} from 'vitest';
import type {TeamRecord} from '@/model/teams/types';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getTeamByName} from '@/store/selectors/teams';
import {startChat} from '../../../test/support/chat';
import {handleTeamChange, selectDefaultTeam, selectFirstAvailableTeam} from './switch_team';

const chat = await startChat();

const team = (id: string, display_name: string) =>
    ({id, name: display_name.toLowerCase().replace(' ', '-'), display_name}) as TeamRecord;
const teams = [team('t10', 'Team 10'), team('t2', 'Team 2'), team('w', 'Work')];

it.each([
    ['the first team by name', '', '', 't2'],
    ["the first in the user's own order", 'gone,t10,t2', '', 't10'],
    ["the server's primary one, however it is written", 't10', 'WORK', 'w'],
    ['the first team if the user is not in the primary one', 't10', 'gone', 't10'],
])('opens %s', (_, order, primary, expected) => {
    expect(selectFirstAvailableTeam(teams, 'en', order, primary)?.id).toBe(expected);
});

it('selects a default team, and in each team the channel viewed last', async () => {
    const ada = await chat.signIn('ada');
    const idOf = (name: string) => getTeamByName(ada.getState(), name)?.id ?? '';
    await ada.dispatch(selectDefaultTeam());
    expect(getCurrentTeamId(ada.getState())).toBe(idOf('alpha'));

    const channels = await ada.client.getMyChannels(idOf('alpha'), false, 0);
    const channelMembers = await ada.client.getMyChannelMembers(idOf('alpha'));
    ada.dispatch({type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS', data: {channels, channelMembers}});
    const channel = channels.find(({name}) => name === 'planning');
    const extra = {channel, teamId: idOf('alpha')};
    ada.dispatch({type: 'SELECT_CHANNEL', data: channel?.id ?? '', extra});

    await ada.dispatch(handleTeamChange(idOf('beta')));
    expect(getCurrentChannelId(ada.getState())).toBe('');
    await ada.dispatch(handleTeamChange(idOf('alpha')));
    expect(getCurrentChannelId(ada.getState())).toBe(channel?.id);
});

it('distinguishes users without teams from failed requests', async () => {
    const {client, getState} = await chat.signIn('gil');
    await client.removeFromTeam(getTeamByName(getState(), 'alpha')?.id ?? '', getCurrentUserId(getState()));

    const gil = await chat.signIn('gil');
    const told: string[] = [];
    gil.events.on('NAVIGATION_NO_TEAMS', () => told.push('none'));
    gil.events.on('NAVIGATION_ERROR_TEAMS', () => told.push('error'));
    chat.controls.fail('GET /users/:id/teams');
    await gil.dispatch(selectDefaultTeam());
    await gil.dispatch(selectDefaultTeam());
    expect(told).toEqual(['error', 'none']);

    chat.controls.hold('GET /users/:id/teams');
    const asking = gil.dispatch(selectDefaultTeam());
    gil.dispatch({type: 'SELECT_TEAM', data: 'opened meanwhile'});
    chat.controls.release('GET /users/:id/teams');
    await asking;
    expect(told).toHaveLength(2);
});
