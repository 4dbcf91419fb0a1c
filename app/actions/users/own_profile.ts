import {type AsyncAction, bindClientFunc, callServer} from '@/actions/server_call';
import {isOtherUser} from '@/actions/session/expired_session';
import {buildFileUploadData} from '@/model/files/uploads';
import {getRoleNames} from '@/model/roles/roles';
import type {UserRecord} from '@/model/users/types';
import type {ActionOf} from '@/store/actions';
import {getUser} from '@/store/selectors/users/users';
import {loadRolesIfNeeded} from './roles';

export const updateMe =
    (patch: Partial<UserRecord>): AsyncAction<UserRecord> =>
    async dispatch => {
        const result = await dispatch(
            bindClientFunc<UserRecord>({
                clientFunc: client => client.patchMe(patch),
                onRequest: 'UPDATE_ME_REQUEST',
                onSuccess: ['RECEIVED_ME', 'UPDATE_ME_SUCCESS'],
                onFailure: 'UPDATE_ME_FAILURE',
                signsOut: false,
            }),
        );
        if (result.data) {
            dispatch(loadRolesIfNeeded(getRoleNames([result.data])));
        }
        return result;
    };

/** Replaces a user's picture on the server by the default one. */
export const setDefaultProfileImage =
    (userId: string): AsyncAction =>
    async (dispatch, getState) => {
        const {error} = await dispatch(callServer(client => client.setDefaultProfileImage(userId), {signsOut: false}));
        if (error) {
            return {error};
        }
        const user = getUser(getState(), userId);
        if (user) {
            // The time is part of the picture's URL, so the new picture is loaded everywhere.
            dispatch({type: 'RECEIVED_PROFILE', data: {...user, last_picture_update: 0}});
        }
        return {data: true};
    };

/**
 * Shows a picture in place of the stored profile picture while it is uploaded. Without a URI, shows the stored one
 * again.
 */
export const setProfileImageUri = (imageUri = ''): ActionOf<'SET_PROFILE_IMAGE_URI'> => ({
    type: 'SET_PROFILE_IMAGE_URI',
    imageUri,
});

/** Like `setDefaultProfileImage`, and also hides a picture that was being uploaded. */
export const removeProfileImage =
    (userId: string): AsyncAction =>
    async dispatch => {
        const result = await dispatch(setDefaultProfileImage(userId));
        dispatch(setProfileImageUri());
        return result;
    };

/** Reloads the signed-in user. If the session belongs to another user by now, the app starts again as that one. */
export const getMe = (): AsyncAction<UserRecord> => async dispatch => {
    const result = await dispatch(callServer(client => client.getMe(), {report: false}));
    if (result.data && !dispatch(isOtherUser(result.data))) {
        dispatch({type: 'RECEIVED_ME', data: result.data});
        dispatch(loadRolesIfNeeded(getRoleNames([result.data])));
    }
    return result;
};

/** Uploads a profile picture. Shows it at once from `imageUri`, and the old one again if the upload fails. */
export const uploadProfileImage =
    (userId: string, image: File, imageUri: string): AsyncAction =>
    async dispatch => {
        dispatch(setProfileImageUri(imageUri));
        const {name} = buildFileUploadData({uri: '', fileName: image.name});
        const {error} = await dispatch(callServer(client => client.uploadProfileImage(userId, image, name)));
        if (!error) {
            await dispatch(getMe());
        }
        dispatch(setProfileImageUri());
        return error ? {error} : {data: true};
    };
