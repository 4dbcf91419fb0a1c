import {General} from '@/model/general';
import type {UserRecord} from '@/model/users/types';
import type {ClientCore} from './core';
import {path} from './path';
import {buildQueryString} from './query';
import {noData, userShape} from './response_shapes';
import {id, list, record} from './shape';

/** The changed fields of a user, and the user's id. */
export type UserPatch = Partial<UserRecord> & Pick<UserRecord, 'id'>;

export interface UserSuggestions {
    users: UserRecord[];
    /** Only when a channel was given. */
    out_of_channel?: UserRecord[];
}

/**
 * Operations for single users and their pictures, and searches for users. Lists of users are in `ProfilesMixin`, their
 * statuses in `StatusesMixin`, login and password reset in `SessionsMixin`.
 */
export const UsersMixin = (api: ClientCore) => ({
    getMe: () => api.get(userShape, path`/users/me`),
    getUser: (userId: string) => api.get(userShape, path`/users/${userId}`),
    getUserByUsername: (username: string) => api.get(userShape, path`/users/username/${username}`),
    getUserByEmail: (email: string) => api.get(userShape, path`/users/email/${email}`),
    /** The ids of the users that the signed-in user may see. */
    getKnownUsers: () => api.track('api_get_known_users').get(list(id), path`/users/known`),
    autocompleteUsers: (
        name: string,
        in_team: string,
        in_channel: string,
        {limit}: {limit?: number} = {limit: General.AUTOCOMPLETE_LIMIT_DEFAULT},
    ) =>
        api.get(
            record<UserSuggestions>({users: list(userShape), out_of_channel: list(userShape)}),
            path`/users/autocomplete`,
            {in_team, in_channel, name, limit},
        ),
    searchUsers: (term: string, options: object) =>
        api.track('api_search_users').post(list(userShape), path`/users/search`, {term, ...options}),

    createUser: (user: Partial<UserRecord>, token?: string, inviteId?: string) =>
        api
            .track('api_users_create')
            .post(userShape, path`/users`, user, {t: token || undefined, iid: inviteId || undefined}),
    patchMe: (patch: Partial<UserRecord>) => api.put(userShape, path`/users/me/patch`, patch),
    patchUser: (patch: UserPatch) => api.track('api_users_patch').put(userShape, path`/users/${patch.id}/patch`, patch),
    updateUser: (user: UserRecord) => api.track('api_users_update').put(userShape, path`/users/${user.id}`, user),
    demoteUserToGuest: (userId: string) =>
        api.track('api_users_demote_user_to_guest').post(noData, path`/users/${userId}/demote`),
    uploadProfileImage: (userId: string, image: Blob, name: string) => {
        const form = new FormData();
        form.append('image', image, name);
        return api.post(noData, path`/users/${userId}/image`, form);
    },
    setDefaultProfileImage: (userId: string) =>
        api.track('api_users_set_default_profile_picture').delete(noData, path`/users/${userId}/image`),

    /** The time of the last change is part of the URL, so that browsers load a changed picture. */
    getProfilePictureUrl: (userId: string, lastPictureUpdate?: number) =>
        api.getBaseRoute() + path`/users/${userId}/image` + buildQueryString({_: lastPictureUpdate || undefined}),
    getDefaultProfilePictureUrl: (userId: string) => api.getBaseRoute() + path`/users/${userId}/image/default`,
});
