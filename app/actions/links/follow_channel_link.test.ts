/*
 * Follows links to channels by name on one shared chat server, and checks where the user ends up,
 * what the user was asked or told, and which team memberships remain. Most cases found a team of
 * their own, because a user who has joined a team on the shared server would no longer be a
 * stranger to it in the next case. Server settings persist as well, so the cases that depend on
 * archived channels set the option themselves. The last test holds back an answer of the server to
 * let the user act while a link is being followed.
 */
import {expect, it, vi} from 'vitest';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {handleViewingGlobalThreadsScreen} from '@/actions/threads/threads_screen';
import {getTeamByName, getTeamMemberships} from '@/store/selectors/teams';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import {getChannel} from '../../../server/chat/rules/channels/channel_access';
import {archiveChannel, createChannel} from '../../../server/chat/rules/channels/channels';
import {createTeam} from '../../../server/chat/rules/teams';
import {createUser, getUserByUsername} from '../../../server/chat/rules/users/users';
import {PASSWORD} from '../../../server/sample/small';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {openTeam} from '../../../test/support/open_team';
import {handleSelectChannelByName} from './follow_channel_link';

const chat = await startChat();
const {controls} = chat;
const cleo = getUserByUsername(chat.chat, 'cleo');

/** A team that nobody but the founder is in, with a public, a private and an archived channel. */
function found(name: string, founder = cleo) {
    const {id: team_id} = createTeam(chat.chat, founder, {name, display_name: name});
    const create = (channel: string, type: 'O' | 'P') =>
        createChannel(chat.chat, founder, {team_id, type, name: channel, display_name: channel});
    create('garden', 'O');
    create('cellar', 'P');
    // Archived last, after its creation by the same founder, who therefore remains the one member
    // that can still open it.
    archiveChannel(chat.chat, founder, create('attic', 'O'));
}

async function open(username: string) {
    const app = await openTeam(chat, username);
    return {
        ...app,
        follow: (team: string, channel: string) => app.dispatch(handleSelectChannelByName(channel, team)),
        /** By the store and by the server. */
        isIn(team: string) {
            // The server is searched by the id that the store has for the team, so a team that the
            // store lacks gives false for both values.
            const {id = ''} = getTeamByName(app.getState(), team) ?? {};
            const isServed = chat.chat.db.teamMembers.get(id)?.has(getUserByUsername(chat.chat, username).id) ?? false;
            return [id in getTeamMemberships(app.getState()), isServed];
        },
    };
}

// An empty team name stands for the current team, alpha. When the user declines, the expected
// place is town-square, where the app was before the link.
it.each([
    ['a channel of the current team', '', 'planning', true, 'alpha/planning'],
    ['a public channel of another team', 'house1', 'garden', true, 'house1/garden'],
    ['a private channel that the user agrees to join', 'house2', 'cellar', true, 'house2/cellar'],
    ['a private channel that the user declines to join', 'house3', 'cellar', false, 'alpha/town-square'],
])('follows a link to %s', async (_name, team, channel, agrees, place) => {
    if (team) {
        found(team);
    }
    const ada = await open('ada');
    const ask = vi.fn(async () => agrees);
    ada.services.ask = ask;
    // Declining is a choice and no error: the result is the same as after a successful join, and
    // nothing is told.
    expect(await ada.follow(team, channel)).toEqual({data: true});
    expect(ada.getPlace()).toBe(place);
    expect(ada.told).toEqual([]);
    // Of the channels in the table, cellar is the private one, and a single question must be
    // enough for it.
    expect(ask).toHaveBeenCalledTimes(channel === 'cellar' ? 1 : 0);
    if (team) {
        // The team is joined before the question about the channel is asked. After a refusal that
        // membership has to be undone, in the store and on the server: [false, false].
        expect(ada.isIn(team)).toEqual([agrees, agrees]);
    }
});

it.each([
    ['a private', 'house10', 'cellar'],
    ['an archived', 'house12', 'attic'],
])('opens %s channel of the user in another team without asking', async (_name, team, channel) => {
    controls.changeConfig({ExperimentalViewArchivedChannels: 'true'});
    // Here ada is the founder and thus a member of both channels, which the action has to learn
    // from the server if the store lacks the memberships of this team.
    found(team, getUserByUsername(chat.chat, 'ada'));
    const ada = await open('ada');
    // Would decline if asked, so a needless question would also keep the channel closed.
    const ask = vi.fn(async () => false);
    ada.services.ask = ask;
    await ada.follow(team, channel);
    expect(ada.getPlace()).toBe(`${team}/${channel}`);
    expect(ask).not.toHaveBeenCalled();
});

it.each([
    ['an unknown team', 'nowhere', 'garden', 'true'],
    ['an unknown channel', 'house4', 'nowhere', 'true'],
    ['an archived channel', 'house5', 'attic', 'false'],
    ['an archived channel that nobody can join any more', 'house6', 'attic', 'true'],
])('stays in place after a link to %s', async (_name, team, channel, ExperimentalViewArchivedChannels) => {
    // With 'false', the search by name leaves archived channels out. With 'true', attic is found,
    // but joining it fails. Both must end in the same message.
    controls.changeConfig({ExperimentalViewArchivedChannels});
    // The unknown team must really be missing, so another one is founded under a name that the
    // link doesn't use.
    found(team === 'nowhere' ? 'house7' : team);
    const ben = await open('ben');
    expect((await ben.follow(team, channel)).error).toBeTruthy();
    expect(ben.told).toEqual(['mobile.server_link.unreachable_channel.error']);
    expect(ben.getPlace()).toBe('alpha/town-square');
    // By then the user may have joined the team on the way to the channel, and must have been
    // taken out of it again.
    expect(ben.isIn(team)).toEqual([false, false]);
});

it('reports only the link to a user without a team, who joins the team and leaves it again', async () => {
    found('house11');
    createUser(chat.chat, {username: 'eva', password: PASSWORD});
    const eva = await chat.signIn('eva');
    // There is no team to open for eva, so the app is connected without openTeam.
    await connect(eva);
    await eva.dispatch(handleSelectChannelByName('nowhere', 'house11'));
    // Comparing the whole list shows that leaving the only team adds no message of its own.
    expect(eva.told).toEqual(['mobile.server_link.unreachable_channel.error']);
});

it('opens an archived channel that the user was in', async () => {
    controls.changeConfig({ExperimentalViewArchivedChannels: 'true'});
    const ada = await open('ada');
    // Archived after the app has opened the team. The channel stays archived on the shared server,
    // so the tests below use other channels.
    archiveChannel(chat.chat, cleo, getChannel(chat.chat, ada.idOf('budget')));
    await ada.follow('alpha', 'budget');
    expect(ada.getPlace()).toBe('alpha/budget');
});

it('opens a channel of the user without asking the server, and another one despite a lost answer', async () => {
    const ada = await open('ada');
    // The first link must not send this request at all, so the lost answer is left for the link to
    // house8, which has to ask again.
    controls.truncateAnswer('GET /teams/name/:name');
    await ada.follow('alpha', 'planning');
    expect(ada.getPlace()).toBe('alpha/planning');
    expect(ada.take().requests).not.toContain('GET /teams/name/alpha');

    found('house8');
    await ada.follow('house8', 'garden');
    expect(ada.getPlace()).toBe('house8/garden');
    expect(ada.told).toEqual([]);
});

it('ignores a link when the user writes or opens another channel or the threads screen meanwhile', async () => {
    const ada = await open('ada');
    found('house9');
    const followMeanwhile = async (channel: string, act: () => unknown) => {
        // The held request keeps the link pending while the user acts. Awaiting the link before
        // the release would never end.
        controls.hold('GET /teams/name/:name');
        const link = ada.follow('house9', channel);
        await act();
        controls.release('GET /teams/name/:name');
        await link;
    };
    const writeDraft = (draft: string) =>
        ada.dispatch({type: 'SET_POST_DRAFT', channelId: ada.idOf('town-square'), draft, files: []});
    // This draft exists before the link is followed, so it is the later change to it that counts
    // as writing.
    writeDraft('The key');
    await followMeanwhile('garden', () => writeDraft('The key is under the mat'));
    expect(ada.getPlace()).toBe('alpha/town-square');
    // The second link leads to a stored channel of the user. One that needed the held request
    // would block here, since the release comes after it.
    await followMeanwhile('garden', () => ada.follow('alpha', 'off-topic'));
    expect(ada.getPlace()).toBe('alpha/off-topic');
    await followMeanwhile('cellar', () => ada.dispatch(handleSelectChannel(ada.idOf('planning'))));
    expect(ada.getPlace()).toBe('alpha/planning');
    await followMeanwhile('town-square', () => ada.dispatch(handleViewingGlobalThreadsScreen()));
    // The threads screen is not a channel, so the store's flag is checked instead of the place.
    expect(getViewingGlobalThreads(ada.getState())).toBe(true);
});
