import type {AsyncAction} from '@/actions/server_call';
import {recountTeams} from '@/actions/teams/recount_teams';
import {startPreferenceMerge} from '@/actions/users/preferences';
import {fetchRoles} from '@/actions/users/roles';
import {analytics} from '@/analytics';
import type {RoleRecord} from '@/model/roles/roles';
import type {TeamMemberRecord} from '@/model/teams/types';
import type {UserRecord} from '@/model/users/types';
import {type Action, batchActions} from '@/store/actions';
import {getChannelsOfAllMyTeams} from '@/store/selectors/channels/channels';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getTeamMemberships} from '@/store/selectors/teams';
import type {LoginData} from '@/store/slices/users';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {removeItem, sameContent} from '@/utils/records';
import {forceLogoutIfNecessary, isOtherUser} from './expired_session';

/** The data that the main screen needs. `config` is set only if it differs from the stored one. */
export type LoginPayload = Required<Omit<LoginData, 'config'>> & Pick<LoginData, 'config'> & {roles: RoleRecord[]};

/**
 * Passes the signed-in user's id and roles to the analytics. As a thunk, it has no effect once the session has ended.
 */
export const identify =
    (user: UserRecord): Thunk =>
    () => {
        analytics.setUserId(user.id);
        analytics.setUserRoles(user.roles);
    };

/** Adds the memberships in teams that the user has joined during the request, which the response may lack. */
export function addJoinedTeams(
    before: GlobalState,
    now: GlobalState,
    received: TeamMemberRecord[],
): TeamMemberRecord[] {
    const known = new Set([
        ...Object.keys(getTeamMemberships(before)),
        ...received.filter(({delete_at}) => !delete_at).map(({team_id}) => team_id),
    ]);
    // Without `user_id`, only the unread counts of a team are stored, and no membership.
    const isJoined = ({team_id, user_id}: TeamMemberRecord) => user_id !== '' && !known.has(team_id);
    return [...received, ...Object.values(getTeamMemberships(now)).filter(isJoined)];
}

/**
 * Leaves the teams that the user's memberships from the server lack. Tells the user if the current team is one of them.
 */
export const leaveLostTeams =
    (members: TeamMemberRecord[]): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const state = getState();
        const storedIds = new Set([
            getCurrentTeamId(state),
            ...getChannelsOfAllMyTeams(state).map(({team_id}) => team_id),
        ]);
        const joinedIds = members.filter(({delete_at}) => !delete_at).map(({team_id}) => team_id);
        // Direct and group channels have no team.
        const lostIds = removeItem([...storedIds], '', ...joinedIds);
        if (lostIds.length) {
            // Loaded on demand: it is rarely needed and large.
            const {handleRemovedFromTeam} = await import('@/actions/teams/leave_team');
            for (const id of lostIds) {
                dispatch(handleRemovedFromTeam(id));
            }
        }
    };

/** Loads the session's user unless it is known. This first request also shows whether the session has expired. */
const loadUser =
    (knownUser: UserRecord | undefined, deviceToken: string): AsyncAction<UserRecord> =>
    async (dispatch, _getState, {client}) => {
        try {
            if (deviceToken) {
                await client.attachDevice(deviceToken);
            }
            const user = knownUser ?? (await client.getMe());
            return dispatch(isOtherUser(user)) ? {error: new Error('Another user has signed in.')} : {data: user};
        } catch (error) {
            dispatch(forceLogoutIfNecessary(error, true));
            return {error};
        }
    };

/**
 * Loads the signed-in user with preferences, teams and roles, and the server's configuration. Signs the user out if the
 * session has expired. Also sends the device's token for notifications, unless `deviceAttached` is true, and leaves
 * the teams from which the user was removed. `skipDispatch` leaves out both, and the caller stores the data itself.
 */
export const loadMe =
    (knownUser?: UserRecord, deviceAttached = false, skipDispatch = false): AsyncAction<LoginPayload> =>
    async (dispatch, getState, {client, events}) => {
        const before = getState();
        const mergePreferences = dispatch(startPreferenceMerge());
        const token = client.getToken();
        const {deviceToken, config: storedConfig} = before.entities.general;
        const {data: user, error} = await dispatch(
            loadUser(knownUser, deviceAttached || skipDispatch ? '' : deviceToken),
        );
        if (!user) {
            return {error};
        }
        dispatch(identify(user));
        try {
            const [preferences, teams, teamMembers, teamUnreads, config] = await Promise.all([
                client.getMyPreferences(),
                client.getMyTeams(),
                client.getMyTeamMembers(),
                client.getMyTeamUnreads(),
                client.getClientConfigOld(),
            ]);
            const login = {
                user,
                preferences,
                teams,
                teamMembers,
                teamUnreads,
                url: client.getUrl(),
                ...(!sameContent(config, storedConfig) && {config}),
            };
            const roles = await fetchRoles(client, [user, ...teamMembers]);
            // The user may have signed out during this attempt or an earlier one. Before the first load, only the token shows it.
            if (!token || client.getToken() !== token) {
                return {error: new Error('The user has left.')};
            }
            login.preferences = mergePreferences(preferences);
            login.teamMembers = addJoinedTeams(before, getState(), teamMembers);
            if (!skipDispatch) {
                const isOutdated = getTeamMemberships(getState()) !== getTeamMemberships(before);
                const records: Action[] = [
                    {type: 'RECEIVED_ROLES', data: roles},
                    {type: 'RECEIVED_MY_TEAM_MEMBERS', data: login.teamMembers},
                    {type: 'LOGIN', data: login},
                ];
                dispatch(batchActions(records, 'BATCH_LOAD_ME'));
                events.emit('user_loaded');
                if (isOutdated) {
                    // Events have changed the unread counts during the requests.
                    dispatch(recountTeams());
                }
                await dispatch(leaveLostTeams(login.teamMembers));
            }
            return {data: {...login, roles}};
        } catch (error) {
            return {error};
        }
    };

/** Loads what `loadMe` loads without storing it. */
export const fetchMe = () => loadMe(undefined, false, true);
