import {General} from '@/model/general';
import type {UserRecord} from '@/model/users/types';
import type {Acknowledgement, ClientCore} from './core';
import {path} from './path';
import {buildQueryString} from './query';

/** A change of a user: the id, and what is to be different. */
export type UserPatch = Partial<UserRecord> & Pick<UserRecord, 'id'>;

export interface UserSuggestions {
    users: UserRecord[];
    /** Only where a channel was named. */
    out_of_channel?: UserRecord[];
}

export const users = (api: ClientCore) => ({
    getMe: () => api.get<UserRecord>(path`/users/me`),
    getUser: (userId: string) => api.get<UserRecord>(path`/users/${userId}`),
    getUserByUsername: (username: string) => api.get<UserRecord>(path`/users/username/${username}`),
    getUserByEmail: (email: string) => api.get<UserRecord>(path`/users/email/${email}`),
    getKnownUsers: () => api.track('api_get_known_users').get<string[]>(path`/users/known`),
    autocompleteUsers: (
        name: string,
        in_team: string,
        in_channel: string,
        {limit}: {limit?: number} = {limit: General.AUTOCOMPLETE_LIMIT_DEFAULT},
    ) => api.get<UserSuggestions>(path`/users/autocomplete`, {in_team, in_channel, name, limit}),
    searchUsers: (term: string, options: object) =>
        api.track('api_search_users').post<UserRecord[]>(path`/users/search`, {term, ...options}),

    createUser: (user: Partial<UserRecord>, token?: string, inviteId?: string) =>
        api
            .track('api_users_create')
            .post<UserRecord>(path`/users`, user, {t: token || undefined, iid: inviteId || undefined}),
    patchMe: (patch: Partial<UserRecord>) => api.put<UserRecord>(path`/users/me/patch`, patch),
    patchUser: (patch: UserPatch) =>
        api.track('api_users_patch').put<UserRecord>(path`/users/${patch.id}/patch`, patch),
    updateUser: (user: UserRecord) => api.track('api_users_update').put<UserRecord>(path`/users/${user.id}`, user),
    demoteUserToGuest: (userId: string) =>
        api.track('api_users_demote_user_to_guest').post<Acknowledgement>(path`/users/${userId}/demote`),
    setDefaultProfileImage: (userId: string) =>
        api.track('api_users_set_default_profile_picture').delete<Acknowledgement>(path`/users/${userId}/image`),

    /** The time of the last change makes a changed picture's address a new one. */
    getProfilePictureUrl: (userId: string, lastPictureUpdate?: number) =>
        api.getBaseRoute() + path`/users/${userId}/image` + buildQueryString({_: lastPictureUpdate || undefined}),
    getDefaultProfilePictureUrl: (userId: string) => api.getBaseRoute() + path`/users/${userId}/image/default`,
});
