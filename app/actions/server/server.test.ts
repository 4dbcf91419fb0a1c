/*
 * Runs the actions of this folder, and a few related ones, against a test server whose failures,
 * configuration and data each test sets. Results are read from the returned value, the store or a
 * spy. The tests share that server, but each opens its own app or signs in anew.
 */
import {expect, test, vi} from 'vitest';
import {getRedirectLocation} from '@/actions/links/expand_link';
import {resetState} from '@/actions/session/remove_user_data';
import {analytics} from '@/analytics';
import {startChat} from '../../../test/support/chat';
import {configureAnalytics} from './analytics';
import {getDataRetentionPolicy} from './data_retention';
import {loadConfig} from './load_config';
import {getPing} from './ping';

const chat = await startChat();

// Each row has the status the server fails with and the error expected. A 401 comes back as the
// server's own error, a 503 as the general ping message.
test.each([
    [undefined, undefined],
    [401, {status_code: 401}],
    [503, {intl: {id: 'mobile.server_ping_failed'}}],
] as const)('a ping that is answered with %s', async (status, error) => {
    const app = await chat.openApp();
    if (status) {
        chat.controls.fail('GET /system/ping', status);
    }
    expect(await app.dispatch(getPing())).toMatchObject(error ? {error} : {data: {status: 'OK'}});
});

test('sends errors to the server only while it has logging enabled', async () => {
    const app = await chat.openApp();
    // The order matters: the second pass shows that loading a changed configuration also turns
    // logging off again in the same app.
    for (const EnableDeveloper of ['true', 'false']) {
        chat.controls.changeConfig({EnableDeveloper});
        await app.dispatch(loadConfig());
        expect(app.client.enableLogging).toBe(EnableDeveloper === 'true');
    }
});

test.each([
    ['the server has disabled them', configureAnalytics],
    ['the user chooses another server', resetState],
])('sends no analytics after %s', async (_, action) => {
    const app = await chat.openApp();
    const track = vi.fn();
    // With a working client in place, `trackAPI` could reach `track`. The test passes only if the
    // action has stopped that.
    analytics.client = {setup: vi.fn(), identify: vi.fn(), reset: vi.fn(), track};
    await app.dispatch(action());
    analytics.trackAPI('api_posts_create');
    expect(track).not.toHaveBeenCalled();
});

test('loads all pages of the retention policies, and keeps them after a failed request', async () => {
    const ada = await chat.signIn('ada');
    const getPolicies = () => ada.getState().entities.general.dataRetention.policies;
    // Signing in loads the policies too. Waiting for that load keeps its requests out of the count
    // below.
    await ada.until(() => getPolicies()?.global);
    const [team_id = ''] = Object.keys(ada.getState().entities.teams.teams);
    chat.chat.db.retention.teams = Array.from({length: 130}, () => ({team_id, post_duration: 30}));
    const getPage = vi.spyOn(ada.client, 'getTeamDataRetentionPolicies');
    const {data} = await ada.dispatch(getDataRetentionPolicy());
    expect(data?.teams).toHaveLength(130);
    // The exact count shows that the loop asks for no further page once all 130 policies are
    // there.
    expect(getPage).toHaveBeenCalledTimes(3);

    chat.controls.fail('GET /data_retention/policy');
    await ada.dispatch(getDataRetentionPolicy());
    // `data` is still the result of the first load, so the failure must not have cleared the
    // store.
    expect(getPolicies()).toEqual(data);

    // The server reports a higher count than it has policies.
    getPage.mockResolvedValue({policies: [], total_count: 9});
    // Zero policies never reach a count of 9, so only the check for an empty page ends the loop.
    expect((await ada.dispatch(getDataRetentionPolicy())).data?.teams).toEqual([]);
});

test('resolves a short link, or returns it unchanged if the server cannot', async () => {
    const ada = await chat.signIn('ada');
    const short = 'https://s.example/1';
    chat.chat.db.redirects.set(short, 'https://long.example/page');
    await ada.dispatch(getRedirectLocation(short));
    const dead = 'https://s.example/3';
    chat.chat.db.redirects.set(dead, '');
    await ada.dispatch(getRedirectLocation(dead));
    // Set only now, so that the first two links get a regular answer and just the third request
    // fails.
    chat.controls.fail('GET /redirect_location');
    await ada.dispatch(getRedirectLocation('https://s.example/2'));
    expect(ada.getState().entities.posts.expandedURLs).toEqual({
        [short]: 'https://long.example/page',
        'https://s.example/2': 'https://s.example/2',
        [dead]: dead,
    });
});
