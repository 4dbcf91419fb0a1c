/*
 * Loads and changes users, bots and statuses through the client. Most functions only pair a client
 * call with the action that stores its answer, using `fetchList` for lists of profiles,
 * `fetchUser` for single ones and `bindClientFunc` for the rest. `updateUser` is the exception: it
 * wraps another action and reports its outcome through callbacks.
 */
import {type AsyncAction, bindClientFunc} from '@/actions/server_call';
import {updateMe} from '@/actions/users/own_profile';
import {fetchList, fetchUser} from '@/actions/users/profiles';
import type {Query} from '@/client/query';
import type {Acknowledgement} from '@/client/response_shapes';
import type {UserPatch} from '@/client/users';
import {General} from '@/model/general';
import {serverErrorId} from '@/model/server_error';
import type {BotRecord, UserRecord, UserStatusRecord} from '@/model/users/types';

/**
 * The action type depends on `groupConstrained`: if true, it is
 * `RECEIVED_PROFILES_LIST_NOT_IN_TEAM_AND_REPLACE`, otherwise the same without `_AND_REPLACE`. The
 * team's id goes along with it, to tell which team the list belongs to.
 */
export const getProfilesNotInTeam = (
    teamId: string,
    groupConstrained: boolean,
    page: number,
    perPage: number = General.PROFILE_CHUNK_SIZE,
) =>
    fetchList(client => client.getProfilesNotInTeam(teamId, groupConstrained, page, perPage), {
        type: `RECEIVED_PROFILES_LIST_NOT_IN_TEAM${groupConstrained ? '_AND_REPLACE' : ''}`,
        id: teamId,
    });

export const getProfilesWithoutTeam = (
    page: number,
    perPage: number = General.PROFILE_CHUNK_SIZE,
    options: Query = {},
) =>
    fetchList(client => client.getProfilesWithoutTeam(page, perPage, options), {
        type: 'RECEIVED_PROFILES_LIST_WITHOUT_TEAM',
    });

export const getUserByEmail = (email: string) => fetchUser(client => client.getUserByEmail(email));

/**
 * Sends only the given patch and stores the profile that the server returns, so the store gets the
 * server's values rather than the caller's.
 */
export const patchUser = (patch: UserPatch) =>
    bindClientFunc<UserRecord>({
        clientFunc: client => client.patchUser(patch),
        onSuccess: 'RECEIVED_PROFILE',
        signsOut: false,
    });

/** Makes a user a guest on the server. The server's event updates the store. */
export const demoteUserToGuest = (userId: string) =>
    bindClientFunc<Acknowledgement>({clientFunc: client => client.demoteUserToGuest(userId)});

export const createUser = (user: Partial<UserRecord>, token?: string, inviteId?: string) =>
    fetchUser(client => client.createUser(user, token, inviteId));

/** Loads a page of the server's bots, deleted ones included. */
export const loadBots = (page = 0, perPage = 20) =>
    bindClientFunc<BotRecord[]>({
        clientFunc: client => client.getBotsIncludeDeleted(page, perPage),
        onSuccess: 'RECEIVED_BOT_ACCOUNTS',
    });

/** `updateMe` with callbacks. `onError` gets the server's error id as `id`. */
export const updateUser =
    (
        user: Partial<UserRecord>,
        onSuccess?: (user: UserRecord) => void,
        onError?: (error: {id?: string; message?: string}) => void,
    ): AsyncAction<UserRecord> =>
    async dispatch => {
        // Failures arrive as `result.error` and not as an exception, so one check of `data`
        // decides between the callbacks.
        const result = await dispatch(updateMe(user));
        if (result.data) {
            onSuccess?.(result.data);
        } else {
            // `id` comes last so that it wins over an `id` in the error itself. The spread copies
            // own enumerable properties only, so `message` gets through only if the error holds it
            // as one.
            onError?.({...(result.error as object), id: serverErrorId(result.error)});
        }
        // The caller gets the same result whether or not callbacks were passed, and can await the
        // action instead of using them.
        return result;
    };

/** Loads the status of a user into the store. */
export const getStatus = (userId: string) =>
    bindClientFunc<UserStatusRecord>({
        clientFunc: client => client.getStatus(userId),
        onSuccess: 'RECEIVED_STATUS',
    });
