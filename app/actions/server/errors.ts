import {isSessionExpiredError} from '@/actions/session/expired_session';
import {isNetworkError} from '@/model/server_error';
import type {ActionOf} from '@/store/actions';
import type {Thunk} from '@/store/store';
import {serializeError} from '@/utils/errors';

/** Adds an error to the error log in the store. `displayable` marks errors that may be shown to the user. */
export const getLogErrorAction = (error: unknown, displayable = false): ActionOf<'LOG_ERROR'> => ({
    type: 'LOG_ERROR',
    displayable,
    error,
});

/**
 * Adds an error to the error log. Errors of the app itself are also sent to the server's log: the server has logged its
 * own errors already, and can't be reached after a network failure. Does nothing if the error is an expired session.
 */
export const logError =
    (error: unknown, displayable = false): Thunk<Promise<{data: true}>> =>
    async (dispatch, _getState, {client, events}) => {
        if (isSessionExpiredError(error)) {
            return {data: true};
        }
        const copy = serializeError(error);
        if (!copy.server_error_id && !isNetworkError(error)) {
            await client.logClientError(JSON.stringify(copy)).catch(() => undefined);
        }
        events.emit('LOG_ERROR', error);
        dispatch(getLogErrorAction(copy, displayable));
        return {data: true};
    };

export const clearErrors = (): ActionOf<'CLEAR_ERRORS'> => ({type: 'CLEAR_ERRORS', data: null});
