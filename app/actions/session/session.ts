/*
 * Signs a user in and loads what belongs to them. `login` obtains a session by password, while
 * `ssoLogin` relies on one that the client already has; both go on through `enter`, which runs
 * `loadMe` and, if that gave data, `completeLogin`. `loadMe` collects all answers first and stores
 * them with a single `LOGIN` batch, so a request that fails halfway leaves no partial login in the
 * store. `getMe` is the small refresh, for the user and their roles only.
 */
import {type AsyncAction, isSessionExpired} from '@/actions/frame';
import {getDataRetentionPolicy} from '@/actions/server/general';
import {handleCRTPreferenceChange, withNewerChoices} from '@/actions/users/preferences';
import {autoUpdateTimezone} from '@/actions/users/timezones';
import {analytics} from '@/analytics';
import type {Client} from '@/client/client';
import type {RoleRecord} from '@/model/roles/roles';
import {roleNamesOf} from '@/model/roles/roles';
import {getDeviceTimezone} from '@/model/users/timezone';
import type {UserRecord} from '@/model/users/types';
import {type Action, batchActions, type LoginData} from '@/store/actions';
import {isTimezoneEnabled} from '@/store/selectors/timezone';
import type {Thunk} from '@/store/store';
import {sameContent} from '@/utils/records';
import {logout} from './logout';

/** Everything that the main screen needs; no more than user and preferences when the app is about to begin anew. */
export type LoginPayload = Partial<LoginData> & {user: UserRecord; roles?: RoleRecord[]};

/** An action, so that an answer that outlives its session names nobody. */
export const identify =
    (user: UserRecord): Thunk =>
    () => {
        analytics.setUserId(user.id);
        analytics.setUserRoles(user.roles);
    };

/**
 * An empty list of roles adds no second action.
 */
const withRoles = (record: Action, roles: RoleRecord[]): Action[] =>
    roles.length ? [record, {type: 'RECEIVED_ROLES', data: roles}] : [record];

/**
 * Without any role names no request is made, and the result is an empty list.
 */
export const fetchRoles = async (client: Client, holders: Array<{roles: string}>): Promise<RoleRecord[]> => {
    const names = roleNamesOf(holders);
    return names.length ? client.getRolesByNames(names) : [];
};

/** The session's user. The first question after a start shows whether the session still holds. */
const findUser =
    (known: UserRecord | undefined, deviceToken: string): AsyncAction<UserRecord> =>
    async (dispatch, _getState, {client}) => {
        try {
            // An empty token means that there is nothing to attach. With a known user as well, no
            // request is made at all.
            if (deviceToken) {
                await client.attachDevice(deviceToken);
            }
            return {data: known ?? (await client.getMe())};
        } catch (error) {
            // Only an expired session logs the user out. After any other failure the session
            // stays, and the caller just receives the error.
            if (isSessionExpired(error, client)) {
                dispatch(logout(true, error.message));
            }
            return {error};
        }
    };

/** Loads or refreshes what belongs to the signed-in user, who is fetched too when not given. */
export const loadMe =
    (knownUser?: UserRecord, deviceAttached = false, skipDispatch = false): AsyncAction<LoginPayload> =>
    async (dispatch, getState, {client}) => {
        // State and token are taken before the first request, because both are compared with their
        // later values once the answers are in.
        const asked = getState();
        const token = client.getToken();
        const {deviceToken, config: storedConfig} = asked.entities.general;
        const found = await dispatch(findUser(knownUser, deviceAttached || skipDispatch ? '' : deviceToken));
        if (!found.data) {
            return {error: found.error};
        }
        const user = found.data;
        dispatch(identify(user));
        try {
            const preferences = await client.getMyPreferences();
            // This comes before the larger requests, because its answer may make them needless. If
            // the app begins anew, `loadMe` returns early with user and preferences and dispatches
            // no `LOGIN`; as there is data, `enter` still completes the login.
            const {data: beginsAnew, error} = await dispatch(handleCRTPreferenceChange(preferences));
            if (error) {
                return {error};
            }
            if (beginsAnew) {
                return {data: {user, preferences}};
            }

            const [teams, teamMembers, teamUnreads, config] = await Promise.all([
                client.getMyTeams(),
                client.getMyTeamMembers(),
                client.getMyTeamUnreads(),
                client.getClientConfigOld(),
            ]);
            const login: LoginData = {user, preferences, teams, teamMembers, teamUnreads, url: client.getUrl()};
            // The configuration goes into the payload only if its content differs from the stored
            // one.
            if (!sameContent(config, storedConfig)) {
                login.config = config;
            }
            // Team memberships carry roles too, so this request has to wait for `teamMembers`.
            const roles = await fetchRoles(client, [user, ...teamMembers]);
            // Before the first load, the store has no user whose leaving it would notice.
            if (client.getToken() !== token) {
                // Returning an error here, before anything of the answers is stored, also keeps
                // `enter` from calling `completeLogin`, which would save credentials with the
                // client's new token under the old user's id.
                return {error: new Error('The user has left.')};
            }
            // This has to follow the last `await`; otherwise a preference changed while the
            // requests were running would be missed.
            login.preferences = withNewerChoices(asked, getState(), preferences);
            // `skipDispatch` holds back only this batch. `identify` and the handling of the
            // collapsed-threads preference have run by now.
            if (!skipDispatch) {
                dispatch(batchActions(withRoles({type: 'LOGIN', data: login}, roles), 'BATCH_LOAD_ME'));
            }
            return {data: {...login, user, roles}};
        } catch (error) {
            return {error};
        }
    };

/** Lets the session outlast the program, and starts what the main screen need not wait for. */
export const completeLogin =
    (user: UserRecord, deviceToken: string): Thunk<Promise<void>> =>
    async (dispatch, getState, {client, credentials}) => {
        // The credentials are awaited first; the timezone and the retention policy are then
        // started without waiting for their results.
        await credentials.setAppCredentials(deviceToken, user.id, client.getToken(), client.getUrl());
        if (isTimezoneEnabled(getState())) {
            dispatch(autoUpdateTimezone(getDeviceTimezone()));
        }
        dispatch(getDataRetentionPolicy());
    };

/** Enters with the session that the client has by now. */
const enter =
    (user?: UserRecord): AsyncAction<LoginPayload> =>
    async (dispatch, getState) => {
        const {deviceToken} = getState().entities.general;
        // A user passed by `login` saves the request for the user, though a device token in the
        // store is still attached.
        const result = await dispatch(loadMe(user));
        if (result.data) {
            await dispatch(completeLogin(result.data.user, deviceToken));
        }
        return result;
    };

export const ssoLogin = () => enter();

export const login =
    (loginId: string, password: string, mfaToken?: string, ldapOnly = false): AsyncAction<LoginPayload> =>
    async (dispatch, getState, {client}) => {
        const {deviceToken} = getState().entities.general;
        try {
            const user = await client.login(loginId, password, mfaToken, deviceToken, ldapOnly);
            // The CSRF token is taken over before `enter` sends further requests.
            await client.setCSRFFromCookie(client.getUrl());
            return dispatch(enter(user));
        } catch (error) {
            return {error};
        }
    };

/** Learns what changed about the signed-in user elsewhere. */
export const getMe =
    (): AsyncAction<{me: UserRecord; roles: RoleRecord[]}> =>
    async (dispatch, _getState, {client}) => {
        try {
            const me = await client.getMe();
            const roles = await fetchRoles(client, [me]);
            // The roles are fetched before the user is stored, so if that request fails, neither
            // is updated.
            dispatch(batchActions(withRoles({type: 'RECEIVED_ME', data: me}, roles), 'BATCH_GET_ME'));
            return {data: {me, roles}};
        } catch (error) {
            return {error};
        }
    };
