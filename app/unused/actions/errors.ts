/*
 * Builds the action that dismisses an error by its index, and sends messages to the server's log
 * with one action type for each stage of the request.
 */
import {bindClientFunc} from '@/actions/server_call';
import type {Acknowledgement} from '@/client/response_shapes';
import type {ActionOf} from '@/store/actions';

export const dismissErrorObject = (index: number): ActionOf<'DISMISS_ERROR'> => ({type: 'DISMISS_ERROR', index});

/**
 * The same function under a second name.
 */
export const dismissError = dismissErrorObject;

/** Writes a message to the server's log. */
export const logClientError = (message: string, level = 'ERROR') =>
    bindClientFunc<Acknowledgement>({
        clientFunc: client => client.logClientError(message, level),
        onRequest: 'LOG_CLIENT_ERROR_REQUEST',
        onSuccess: 'LOG_CLIENT_ERROR_SUCCESS',
        onFailure: 'LOG_CLIENT_ERROR_FAILURE',
    });
