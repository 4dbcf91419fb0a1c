import {isNetworkFailure} from '@/model/server_error';
import type {ActionOf} from '@/store/actions';
import type {Thunk} from '@/store/store';
import {serializeError} from '@/utils/errors';

const SESSION_EXPIRED = 'api.context.session_expired.app_error';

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
        dispatch({type: 'LOG_ERROR', displayable, error: copy});
        return {data: true};
    };

export const clearErrors = (): ActionOf<'CLEAR_ERRORS'> => ({type: 'CLEAR_ERRORS', data: null});
