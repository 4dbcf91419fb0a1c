/*
 * Checks which events reach the analytics service and with which properties. Each test passes its
 * own fake service to the constructor, so the real one is never loaded. The order of `init`,
 * `stop` and `reset` decides whether an event is sent and whose it is.
 */
import {expect, test, vi} from 'vitest';
import {Analytics} from './analytics';

const service = () => ({setup: vi.fn(), identify: vi.fn(), track: vi.fn(), reset: vi.fn()});

test('an event tells who did what, once analytics has started', async () => {
    const told = service();
    const analytics = new Analytics(async () => told);
    analytics.trackAPI('api_posts_create');
    // Events before `init` are dropped and not sent later, as the list of calls below shows.
    expect(told.track).not.toHaveBeenCalled();

    await analytics.init({DiagnosticId: 'd1', Version: '6.3.0'});
    expect(told.identify).toHaveBeenCalledWith('d1', expect.objectContaining({server: '6.3.0', ip: '0.0.0.0'}));

    analytics.setUserId('u1');
    analytics.setUserRoles('system_user system_admin');
    analytics.trackAPI('api_posts_create', {channel_id: 'c1', user_actual_id: 'u2'});
    // Forgets the user but stays connected, so the next event is still sent, with an empty id and
    // the plain role.
    await analytics.reset();
    analytics.trackCommand('get_suggestions_failed', '/jira secret', 'Oops');
    // The id passed with the event, `u2`, wins over `u1` from `setUserId`. Of the command, only
    // `jira` is left.
    expect(told.track.mock.calls.map(([event, properties]) => [event, properties])).toEqual([
        [
            'api_posts_create',
            {
                category: 'api',
                type: 'api_posts_create',
                user_actual_role: 'system_admin, system_user',
                user_actual_id: 'u2',
                channel_id: 'c1',
            },
        ],
        [
            'get_suggestions_failed',
            {
                category: 'command',
                type: 'get_suggestions_failed',
                user_actual_role: 'system_user',
                user_actual_id: '',
                command: 'jira',
                error: 'Oops',
            },
        ],
    ]);
});

test('nothing is told once analytics has stopped, also while it was starting', async () => {
    const told = service();
    const analytics = new Analytics(async () => told);
    const config = {DiagnosticId: 'd1'};
    await analytics.init(config);
    await analytics.stop();
    analytics.trackAPI('api_posts_create');
    // Not awaited, so that `stop` runs while the client is still loading. It empties the
    // diagnostic id, and `init` then ends without keeping the client.
    const started = analytics.init(config);
    await analytics.stop();
    await started;
    analytics.trackAPI('api_posts_create');
    expect(told.track).not.toHaveBeenCalled();
});

// A trailing space or arguments don't matter, and unknown names are replaced.
test.each([
    ['/away now', 'away'],
    ['/jira ', 'jira'],
    ['/away', 'away'],
    ['/mycommand arg', 'custom_command'],
    ['/mycommand', 'custom_command'],
])('of "%s" no more than "%s" is told', (command, told) => {
    expect(new Analytics().sanitizeCommand(command)).toBe(told);
});
