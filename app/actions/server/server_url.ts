import {type ActionOf, type BatchedAction, batchActions} from '@/store/actions';

export const setServerUrl = (serverUrl: string): ActionOf<'SERVER_URL_CHANGED'> => ({
    type: 'SERVER_URL_CHANGED',
    serverUrl,
});

/** Stores the URL of another server, and removes the configuration of the previous one. */
export const handleServerUrlChanged = (serverUrl: string): BatchedAction =>
    batchActions([{type: 'CLIENT_CONFIG_RESET'}, setServerUrl(serverUrl)], 'BATCH_SERVER_URL_CHANGED');
