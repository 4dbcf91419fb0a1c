/*
 * Dispatches the notification actions for signed-in users of one shared test chat, and reads from
 * their stores which team, channel and thread ended up selected. Most tests first select a team by
 * hand, so that a switch, or its absence, shows. The `chat.controls` calls hold or fail single
 * requests, which brings about the races and retries that the actions have to survive.
 */
import {expect, test} from 'vitest';
import {handleSelectTeamAndChannel, loadFromPushNotification} from '@/actions/notifications/open_notification';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';
import {startChat} from '../../../test/support/chat';

const chat = await startChat();
const {channels, teams} = chat.chat.db;
/**
 * An unknown name gives '', which the actions take for "no channel": they would open the team's
 * last viewed one.
 */
const idOf = (records: typeof channels | typeof teams, wanted: string) =>
    [...records.values()].find(({name}) => name === wanted)?.id ?? '';
const planning = idOf(channels, 'planning');
const [alpha, beta] = [idOf(teams, 'alpha'), idOf(teams, 'beta')];

test('opens the channel of a notification in its team', async () => {
    const ben = await chat.signIn('ben');
    ben.dispatch({type: 'SELECT_TEAM', data: beta});
    await ben.dispatch(loadFromPushNotification({payload: {channel_id: planning, team_id: alpha}}));
    await ben.until(state => getCurrentChannelId(state) === planning);
    expect(getCurrentTeamId(ben.getState())).toBe(alpha);
});

test('opens the channel before it selects the thread of a reply', async () => {
    // Without collapsed threads, `root_id` would select nothing. The action reads this setting
    // from the state at its start.
    chat.controls.changeConfig({CollapsedThreads: 'always_on'});
    const ben = await chat.signIn('ben');
    const books = idOf(channels, 'books');
    await ben.dispatch(loadFromPushNotification({payload: {channel_id: books, team_id: alpha, root_id: 'root'}}));
    expect(getCurrentChannelId(ben.getState())).toBe(books);
    expect(ben.getState().entities.posts.selectedPostId).toBe('root');
});

test('does not switch to a team that could not be loaded', async () => {
    const gil = await chat.signIn('gil');
    gil.dispatch({type: 'SELECT_TEAM', data: alpha});
    // This action loads channels but no teams, so with beta neither current nor among gil's teams
    // it returns before opening anything.
    await gil.dispatch(handleSelectTeamAndChannel(beta, planning));
    expect(getCurrentTeamId(gil.getState())).toBe(alpha);
    expect(getCurrentChannelId(gil.getState())).toBe('');
});

test('opens the notification that was tapped last, even if its channel loads first', async () => {
    const ben = await chat.signIn('ben');
    ben.dispatch({type: 'SELECT_TEAM', data: alpha});
    // Puts planning in the store, so that the later tap on it need not wait for the held request.
    await ben.dispatch(handleSelectTeamAndChannel(alpha, planning));
    chat.controls.hold('GET /channels/:id');
    const first = ben.dispatch(handleSelectTeamAndChannel(alpha, idOf(channels, 'books')));
    // Starts a newer navigation, which makes `isLatest()` false for the waiting one.
    await ben.dispatch(handleSelectTeamAndChannel(alpha, planning));
    chat.controls.release('GET /channels/:id');
    // Only once the overtaken call has ended does the check prove that it left the channel alone.
    await first;
    expect(getCurrentChannelId(ben.getState())).toBe(planning);
});

test('opens a channel that is not stored even if the first request fails', async () => {
    const ben = await chat.signIn('ben');
    ben.dispatch({type: 'SELECT_TEAM', data: alpha});
    // A channel counts as the user's only with its membership stored, so this failure makes
    // `withRetry` ask again.
    chat.controls.fail('GET /channels/:id/members/me', 503);
    await ben.dispatch(handleSelectTeamAndChannel(alpha, planning));
    expect(getCurrentChannelId(ben.getState())).toBe(planning);
});
