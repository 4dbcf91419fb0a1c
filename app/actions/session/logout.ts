import {perServices} from '@/services';
import type {Thunk} from '@/store/store';

const lastLogoutOf = perServices('logout', () => ({answered: Promise.resolve<unknown>(undefined)}));

/**
 * Waits until the server has answered the last logout, or can't be reached. The answer deletes the cookies: after the next
 * login, it would delete the new ones.
 */
export const finishLogout = (): Thunk<Promise<unknown>> => (_dispatch, _getState, services) =>
    lastLogoutOf(services).answered;

/** Ends the session on the server, without waiting for the answer. */
export const endSession = (): Thunk => (_dispatch, _getState, services) => {
    const {client} = services;
    lastLogoutOf(services).answered = client.logout().catch(() => undefined);
    // Removed at once, so that other requests that fail with 401 do not sign out again.
    client.setToken('');
};

/**
 * Ends the session. Does not wait for the server's response. Emits `NAVIGATION_RESET`, on which the lifecycle handler
 * removes the user's data from the device.
 *
 * A `reason` means that the user did not ask for it. It is shown to the user, and drafts and unsent messages stay on
 * the device until the same user signs in again.
 */
export const logout =
    (skipServerLogout = false, reason?: string): Thunk<Promise<{data: true}>> =>
    async (dispatch, _getState, {client, events}) => {
        events.emit('SAVE_DRAFTS');
        if (skipServerLogout) {
            client.setToken('');
        } else {
            dispatch(endSession());
        }
        events.emit('NAVIGATION_RESET', reason);
        return {data: true};
    };
