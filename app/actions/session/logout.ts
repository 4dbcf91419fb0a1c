import type {Thunk} from '@/store/store';

/**
 * Ends the session. Does not wait for the server's response. Emits `NAVIGATION_RESET`, on which the lifecycle handler
 * removes the user's data from the device.
 *
 * A `reason` means that the user did not ask for it. It is shown to the user, and drafts and unsent messages stay on
 * the device until the same user signs in again.
 */
export const logout =
    (skipServerLogout = false, reason?: string): Thunk<Promise<{data: true}>> =>
    async (_dispatch, _getState, {client, events}) => {
        events.emit('SAVE_DRAFTS');
        if (!skipServerLogout) {
            client.logout().catch(() => undefined);
        }
        // Removed at once, so that other requests that fail with 401 do not sign out again.
        client.setToken('');
        events.emit('NAVIGATION_RESET', reason);
        return {data: true};
    };
