/*
 * Checks how a team is chosen and switched to, from the pure choice among team records to the
 * thunks that run against a chat server started in the test. The tests share that one server, so
 * what one of them changes there remains for the next, while each sign-in brings its own store and
 * client. Requests are made to fail or are held back through the chat's controls, and results are
 * read from the store, from navigation events or from the place shown.
 */
import {expect, it} from 'vitest';
import {getChannelByName} from '@/actions/channels/load_channel';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {endDeepLink} from '@/actions/links/end_deep_link';
import {setDeepLinkURL} from '@/actions/session/app_state';
import type {TeamRecord} from '@/model/teams/types';
import {getConfig} from '@/store/selectors/config';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getTeamByName} from '@/store/selectors/teams';
import {byName} from '../../../server/chat/by_name';
import {archiveChannel, createChannel} from '../../../server/chat/rules/channels/channels';
import {startChat} from '../../../test/support/chat';
import {openTeam} from '../../../test/support/open_team';
import {teamChannels} from './open_team';
import {handleTeamChange, selectDefaultTeam, selectFirstAvailableTeam} from './switch_team';

const chat = await startChat();
const {user, team: teamOf} = byName(chat.chat);
const beta = teamOf('beta');

const team = (id: string, display_name: string) =>
    ({id, name: display_name.toLowerCase().replace(' ', '-'), display_name}) as TeamRecord;
/**
 * By plain text order "Team 10" would come before "Team 2". The first case expects t2, so numbers
 * within names have to compare as numbers.
 */
const teams = [team('t10', 'Team 10'), team('t2', 'Team 2'), team('w', 'Work')];

// In the second case "gone" matches no team and is passed over, which leaves t10 first. In the
// third, "WORK" is lowercased to the name "work" and wins over the user's order.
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

    // The channels are put into the store by hand, because switching back to alpha can return to a
    // channel only if the store has it.
    const channels = await ada.client.getMyChannels(idOf('alpha'), false, 0);
    const channelMembers = await ada.client.getMyChannelMembers(idOf('alpha'));
    ada.dispatch({type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS', data: {channels, channelMembers}});
    const channel = channels.find(({name}) => name === 'planning');
    const extra = {channel, teamId: idOf('alpha')};
    ada.dispatch({type: 'SELECT_CHANNEL', data: channel?.id ?? '', extra});

    // A found message has stored only this channel of the team.
    await ada.dispatch(getChannelByName(idOf('beta'), 'off-topic'));
    // Beta has one stored channel but neither a last viewed nor a default one, so the switch ends
    // with an empty channel id.
    await ada.dispatch(handleTeamChange(idOf('beta')));
    expect(getCurrentChannelId(ada.getState())).toBe('');
    await ada.dispatch(handleTeamChange(idOf('alpha')));
    expect(getCurrentChannelId(ada.getState())).toBe(channel?.id);
});

it('distinguishes users without teams from failed requests', async () => {
    const {client, getState} = await chat.signIn('gil');
    await client.removeFromTeam(getTeamByName(getState(), 'alpha')?.id ?? '', getCurrentUserId(getState()));

    // The second sign-in comes after the removal, so its store has no team to offer and the
    // selection must ask the server.
    const gil = await chat.signIn('gil');
    const told: string[] = [];
    gil.events.on('NAVIGATION_NO_TEAMS', () => told.push('none'));
    gil.events.on('NAVIGATION_ERROR_TEAMS', () => told.push('error'));
    chat.controls.fail('GET /users/:id/teams');
    await gil.dispatch(selectDefaultTeam());
    // While a link is pending, a successful but empty answer emits nothing. The event follows once
    // `endDeepLink` has run the selection again.
    gil.dispatch(setDeepLinkURL('a link that may join a team'));
    await gil.dispatch(selectDefaultTeam());
    expect(told).toEqual(['error']);
    await gil.dispatch(endDeepLink());
    expect(told).toEqual(['error', 'none']);

    chat.controls.hold('GET /users/:id/teams');
    const asking = gil.dispatch(selectDefaultTeam());
    // Selecting a team while the answer is held changes the place compared before and after the
    // request, so the late empty answer is dropped.
    gil.dispatch({type: 'SELECT_TEAM', data: 'opened meanwhile'});
    chat.controls.release('GET /users/:id/teams');
    await asking;
    expect(told).toHaveLength(2);
});

it.each([
    ['true', 'beta/view-true'],
    ['false', 'beta/town-square'],
])('returns to a channel archived meanwhile if these can be viewed: %s', async (canView, expected) => {
    // Both cases run against the same server, so the name carries the case's value to keep the two
    // channels apart.
    const archived = createChannel(chat.chat, user('ada'), {
        team_id: beta.id,
        type: 'P',
        name: `view-${canView}`,
        display_name: 'Archived',
    });
    const ada = await openTeam(chat, 'ada');
    const config = {...getConfig(ada.getState()), ExperimentalViewArchivedChannels: canView};
    ada.dispatch({type: 'CLIENT_CONFIG_RECEIVED', data: config});
    await ada.dispatch(handleTeamChange(beta.id));
    await ada.dispatch(teamChannels(beta.id).run);
    // This makes the channel the last one viewed in beta. It is archived only after Ada has gone
    // back to her first team.
    await ada.dispatch(handleSelectChannel(archived.id));
    await ada.dispatch(handleTeamChange(ada.teamId));
    archiveChannel(chat.chat, user('ada'), archived);
    await ada.dispatch(handleTeamChange(beta.id));
    await ada.dispatch(teamChannels(beta.id).run);
    expect(ada.getPlace()).toBe(expected);
});
