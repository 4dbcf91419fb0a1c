import type {Thunk} from '@/store/store';

/**
 * Ends the session. The server is told without waiting for it; the app's lifecycle handler answers the event and wipes
 * what the user leaves behind on the device. A user who did not ask for it is told the reason.
 */
export const logout =
    (skipServerLogout = false, reason?: string): Thunk<Promise<{data: true}>> =>
    async (_dispatch, _getState, {client, events}) => {
        if (!skipServerLogout) {
            client.logout().catch(() => undefined);
        }
        // Gone at once, so that requests refused from here on don't sign out a second time.
        client.setToken('');
        events.emit('NAVIGATION_RESET', reason);
        return {data: true};
    };
