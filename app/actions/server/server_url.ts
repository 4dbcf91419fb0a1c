import {type ActionOf, type BatchedAction, batchActions} from '@/store/actions';

/** Stores the URL that the sign-in screens show and use. The client's own URL is set by `client.setUrl`. */
export const setServerUrl = (serverUrl: string): ActionOf<'SERVER_URL_CHANGED'> => ({
    type: 'SERVER_URL_CHANGED',
    serverUrl,
});

/** Stores the URL of another server. The previous server's configuration stays until the new one is loaded. */
export const handleServerUrlChanged = (serverUrl: string): BatchedAction =>
    batchActions([{type: 'CLIENT_CONFIG_RESET'}, setServerUrl(serverUrl)], 'BATCH_SERVER_URL_CHANGED');
