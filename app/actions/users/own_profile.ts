import {type AsyncAction, bindClientFunc, quietCall, serverCall} from '@/actions/frame';
import {buildFileUploadData} from '@/model/files/uploads';
import {roleNamesOf} from '@/model/roles/roles';
import {serverErrorId} from '@/model/server_error';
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
            dispatch(loadRolesIfNeeded(roleNamesOf([result.data])));
        }
        return result;
    };

/** For screens that name a refusal by its id. */
export const updateUser =
    (
        user: Partial<UserRecord>,
        onSuccess?: (user: UserRecord) => void,
        onError?: (error: {id?: string; message?: string}) => void,
    ): AsyncAction<UserRecord> =>
    async dispatch => {
        const result = await dispatch(updateMe(user));
        if (result.data) {
            onSuccess?.(result.data);
        } else {
            onError?.({...(result.error as object), id: serverErrorId(result.error)});
        }
        return result;
    };

export const setDefaultProfileImage =
    (userId: string): AsyncAction =>
    async (dispatch, getState) => {
        const {error} = await dispatch(serverCall(client => client.setDefaultProfileImage(userId), {signsOut: false}));
        if (error) {
            return {error};
        }
        const user = getUser(getState(), userId);
        if (user) {
            // The time stands in the picture's address, so that every place fetches the new one.
            dispatch({type: 'RECEIVED_PROFILE', data: {...user, last_picture_update: 0}});
        }
        return {data: true};
    };

export const setProfileImageUri = (imageUri = ''): ActionOf<'SET_PROFILE_IMAGE_URI'> => ({
    type: 'SET_PROFILE_IMAGE_URI',
    imageUri,
});

export const removeProfileImage =
    (userId: string): AsyncAction =>
    async dispatch => {
        const result = await dispatch(setDefaultProfileImage(userId));
        dispatch(setProfileImageUri());
        return result;
    };

/** Learns what changed about the signed-in user elsewhere. */
export const getMe = (): AsyncAction<UserRecord> => async dispatch => {
    const result = await dispatch(quietCall(client => client.getMe()));
    if (result.data) {
        dispatch({type: 'RECEIVED_ME', data: result.data});
        dispatch(loadRolesIfNeeded(roleNamesOf([result.data])));
    }
    return result;
};

/** Shows the new picture everywhere at once, and the old one again when the server refuses it. */
export const uploadProfileImage =
    (userId: string, image: File, imageUri: string): AsyncAction =>
    async dispatch => {
        dispatch(setProfileImageUri(imageUri));
        const {name} = buildFileUploadData({uri: '', fileName: image.name});
        const {error} = await dispatch(serverCall(client => client.uploadProfileImage(userId, image, name)));
        if (!error) {
            // From now on the picture has an address of its own.
            await dispatch(getMe());
        }
        dispatch(setProfileImageUri());
        return error ? {error} : {data: true};
    };
