import type {AsyncAction} from '@/actions/server_call';
import type {Acknowledgement} from '@/client/response_shapes';
import {isUnauthorized} from '@/model/server_error';
import type {ActionOf} from '@/store/actions';
import {FormattedError} from '@/utils/errors';

const pingFailure = () =>
    new FormattedError(
        'mobile.server_ping_failed',
        'Cannot connect to the server. Please check your server URL and internet connection.',
    );

/**
 * Checks that there is a chat server at the client's URL. The error has a message for the user, or is the server's own
 * after a 401.
 */
export const getPing =
    (): AsyncAction<Acknowledgement> =>
    async (_dispatch, _getState, {client}) => {
        try {
            const data = await client.ping();
            return data.status === 'OK' ? {data} : {error: pingFailure()};
        } catch (error) {
            return {error: isUnauthorized(error) ? error : pingFailure()};
        }
    };

/** Creates an action that no slice handles. */
export const resetPing = (): ActionOf<'PING_RESET'> => ({type: 'PING_RESET'});
