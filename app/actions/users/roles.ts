import {loadForEvent} from '@/actions/live/resync_state';
import {type AsyncAction, bindClientFunc} from '@/actions/server_call';
import type {Client} from '@/client/client';
import {getRoleNames, type RoleRecord} from '@/model/roles/roles';
import {getRoles} from '@/store/selectors/users/roles';
import type {GlobalState} from '@/store/state';

/** Loads roles, also those that are in the store already. */
export const getRolesByNames = (names: string[]) =>
    bindClientFunc<RoleRecord[]>({
        clientFunc: client => client.getRolesByNames(names),
        onSuccess: ['RECEIVED_ROLES', 'ROLES_BY_NAMES_SUCCESS'],
    });

/** Returns those names whose roles are not in the store. */
export const getMissingRoles = (state: GlobalState, names: Iterable<string>): string[] =>
    [...names].filter(name => name.trim() && !getRoles(state)[name]);

/**
 * Loads the roles that are not in the store yet, and returns them. If none is missing, returns all stored roles. Retries
 * until the server responds, as nothing else would load the user's permissions.
 */
export const loadRolesIfNeeded =
    (names: Iterable<string>): AsyncAction<RoleRecord[] | Record<string, RoleRecord>> =>
    async (dispatch, getState) => {
        const missing = getMissingRoles(getState(), names);
        return missing.length ? dispatch(loadForEvent(getRolesByNames(missing))) : {data: getRoles(getState())};
    };

/** Fetches the roles of users or members without storing them. Throws if the request fails. */
export const fetchRoles = async (client: Client, holders: Array<{roles: string}>): Promise<RoleRecord[]> => {
    const names = getRoleNames(holders);
    return names.length ? client.getRolesByNames(names) : [];
};
