import type {Credentials} from '@platform/credentials';
import {deleteFileCache} from '@platform/file_cache';
import {close as closeWebSocket} from '@/actions/live/close_connection';
import type {UserRecord} from '@/model/users/types';
import {getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {clearStore} from './remove_user_data';

/**
 * Whether the server has answered for another user than the stored one. If so, the app starts again as that user. This can
 * happen because all windows share the session cookie.
 */
export const isOtherUser =
    ({id}: UserRecord): Thunk<boolean> =>
    (_dispatch, getState, {events}) => {
        const storedId = getCurrentUserId(getState());
        const isOther = storedId !== '' && storedId !== id;
        if (isOther) {
            events.emit('USER_CHANGED', id);
        }
        return isOther;
    };

/** Stores the session for another user, and deletes the data of the previous one. Returns the new credentials. */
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
