import type {Credentials} from '@platform/credentials';
import {deleteFileCache} from '@platform/file_cache';
import {close as closeWebSocket} from '@/actions/live/close_connection';
import type {Thunk} from '@/store/store';
import {clearStore} from './remove_user_data';

/**
 * Stores the client's session as that of another user, closes the websocket, and deletes the data of the previous user.
 * Returns the new credentials.
 */
export const switchUser =
    (userId: string): Thunk<Promise<Credentials | null>> =>
    async (dispatch, _getState, {client, credentials, events}) => {
        events.emit('SAVE_DRAFTS');
        dispatch(closeWebSocket());
        await credentials.setAppCredentials('', userId, client.getToken(), client.getUrl());
        await deleteFileCache();
        dispatch(clearStore());
        return credentials.getAppCredentials();
    };
