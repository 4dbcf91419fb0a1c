import type {Thunk} from '@/store/store';

/**
 * Ends the session. Does not wait for the server's response. The lifecycle handler reacts to the event and removes the
 * user's data from the device. A `reason` is shown to the user.
 */
export const logout =
    (skipServerLogout = false, reason?: string): Thunk<Promise<{data: true}>> =>
    async (_dispatch, _getState, {client, events}) => {
        if (!skipServerLogout) {
            client.logout().catch(() => undefined);
        }
        // Removed at once, so that other requests that fail with 401 do not sign out again.
        client.setToken('');
        events.emit('NAVIGATION_RESET', reason);
        return {data: true};
    };
