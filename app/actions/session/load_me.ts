import {type AsyncAction, isSessionExpired} from '@/actions/frame';
import {withNewerChoices} from '@/actions/users/preferences';
import {fetchRoles} from '@/actions/users/roles';
import {analytics} from '@/analytics';
import type {RoleRecord} from '@/model/roles/roles';
import type {TeamMemberRecord} from '@/model/teams/types';
import type {UserRecord} from '@/model/users/types';
import {type Action, batchActions} from '@/store/actions';
import {getCurrentTeamId} from '@/store/selectors/current';
import type {LoginData} from '@/store/slices/users';
import type {Thunk} from '@/store/store';
import {sameContent} from '@/utils/records';
import {logout} from './logout';

/** Everything that the main screen needs. */
export type LoginPayload = Required<Omit<LoginData, 'config'>> & Pick<LoginData, 'config'> & {roles: RoleRecord[]};

/** An action, so that an answer that outlives its session names nobody. */
export const identify =
    (user: UserRecord): Thunk =>
    () => {
        analytics.setUserId(user.id);
        analytics.setUserRoles(user.roles);
    };

/** While nobody listened, the user may have been taken out of the team that is open. */
export const leaveLostTeam =
    (members: TeamMemberRecord[]): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const teamId = getCurrentTeamId(getState());
        if (teamId && !members.some(({team_id, delete_at}) => team_id === teamId && !delete_at)) {
            // It happens to few, and needs much that signing in does not.
            const {beRemovedFromTeam} = await import('@/actions/teams/leave_team');
            dispatch(beRemovedFromTeam(teamId));
        }
    };

/** The session's user. The first question after a start shows whether the session still holds. */
const findUser =
    (known: UserRecord | undefined, deviceToken: string): AsyncAction<UserRecord> =>
    async (dispatch, _getState, {client}) => {
        try {
            if (deviceToken) {
                await client.attachDevice(deviceToken);
            }
            return {data: known ?? (await client.getMe())};
        } catch (error) {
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
            // Before the first load, the store has no user whose leaving it would notice.
            if (client.getToken() !== token) {
                return {error: new Error('The user has left.')};
            }
            login.preferences = withNewerChoices(asked, getState(), preferences);
            if (!skipDispatch) {
                const records: Action[] = [
                    {type: 'RECEIVED_ROLES', data: roles},
                    {type: 'RECEIVED_MY_TEAM_MEMBERS', data: teamMembers},
                    {type: 'LOGIN', data: login},
                ];
                dispatch(batchActions(records, 'BATCH_LOAD_ME'));
                await dispatch(leaveLostTeam(teamMembers));
            }
            return {data: {...login, roles}};
        } catch (error) {
            return {error};
        }
    };
