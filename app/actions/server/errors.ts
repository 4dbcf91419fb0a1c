import {isNetworkFailure} from '@/model/server_error';
import type {ActionOf} from '@/store/actions';
import type {Thunk} from '@/store/store';
import {serializeError} from '@/utils/errors';

const SESSION_EXPIRED = 'api.context.session_expired.app_error';

export const getLogErrorAction = (error: unknown, displayable = false): ActionOf<'LOG_ERROR'> => ({
    type: 'LOG_ERROR',
    displayable,
    error,
});

/**
 * Records what went wrong. The server is told only of what it can't know: its own refusals it has logged itself, and a
 * server out of reach is not called again.
 */
export const logError =
    (error: unknown, displayable = false): Thunk<Promise<{data: true}>> =>
    async (dispatch, _getState, {client, events}) => {
        const copy = serializeError(error);
        if (copy.server_error_id === SESSION_EXPIRED) {
            return {data: true};
        }
        if (!copy.server_error_id && !isNetworkFailure(error)) {
            await client.logClientError(JSON.stringify(copy)).catch(() => undefined);
        }
        events.emit('LOG_ERROR', error);
        dispatch(getLogErrorAction(copy, displayable));
        return {data: true};
    };

export const dismissErrorObject = (index: number): ActionOf<'DISMISS_ERROR'> => ({type: 'DISMISS_ERROR', index});

export const dismissError =
    (index: number): Thunk<Promise<{data: true}>> =>
    async dispatch => {
        dispatch(dismissErrorObject(index));
        return {data: true};
    };

export const clearErrors = (): Thunk<Promise<{data: true}>> => async dispatch => {
    dispatch({type: 'CLEAR_ERRORS', data: null});
    return {data: true};
};
