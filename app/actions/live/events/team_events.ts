import {callServer} from '@/actions/server_call';
import {handleRemovedFromTeam, tellTeamLost} from '@/actions/teams/leave_team';
import {enterFirstTeam} from '@/actions/teams/switch_team';
import {notVisibleUsersActions} from '@/actions/users/invisible_users';
import {fetchRoles, loadRolesIfNeeded} from '@/actions/users/roles';
import {getRoleNames, isGuestUser} from '@/model/roles/roles';
import type {Action} from '@/store/actions';
import {getCurrentTeamId, getCurrentUser, getCurrentUserId} from '@/store/selectors/current';
import {getTeamMemberships} from '@/store/selectors/teams';
import type {Thunk} from '@/store/store';
import {loadForEvent} from '../resync_state';
import type {EventActions, EventHandler} from './event_types';

/**
 * Returns the actions that remove users whom a guest can no longer see: guests see only users in their own channels.
 */
export const forgetInvisibleUsers =
    (): Thunk<ReturnType<typeof notVisibleUsersActions>> =>
    async (_dispatch, getState, {client}) =>
        isGuestUser(getCurrentUser(getState())) ? notVisibleUsersActions(getState(), client) : [];

/**
 * Removes a team from the store if the signed-in user has left it, and opens another one if it was open. Ignores other
 * users.
 */
export const handleLeaveTeamEvent: EventHandler<'leave_team'> =
    ({data: {user_id: userId, team_id: teamId}}) =>
    async (dispatch, getState) =>
        userId === getCurrentUserId(getState())
            ? [...(await dispatch(forgetInvisibleUsers())), handleRemovedFromTeam(teamId)]
            : [];

/** Loads a team of the user with their membership, and opens it if no team is open. */
const enterTeam =
    (teamId: string): Thunk<Promise<EventActions>> =>
    async (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        const loadTeam = callServer(
            async (client): Promise<Action[]> => {
                const [team, member, unreads] = await Promise.all([
                    client.getTeam(teamId),
                    client.getTeamMember(teamId, userId),
                    client.getMyTeamUnreads(),
                ]);
                return [
                    {type: 'RECEIVED_TEAM', data: team},
                    {type: 'RECEIVED_MY_TEAM_MEMBER', data: member},
                    {type: 'RECEIVED_ROLES', data: await fetchRoles(client, [member])},
                    {type: 'RECEIVED_MY_TEAM_UNREADS', data: unreads},
                ];
            },
            {report: false},
        );
        const {data: records = []} = await dispatch(loadForEvent(loadTeam));
        return [...records, enterFirstTeam()];
    };

/** A team was changed, archived or restored. Its restoration ends the page for users without a team. */
export const handleUpdateTeamEvent: EventHandler<'update_team'> =
    ({data: {team}}) =>
    (dispatch, getState) => {
        const state = getState();
        // The server leaves archived teams out of the user's memberships.
        if (!team.delete_at && !(team.id in getTeamMemberships(state))) {
            return dispatch(enterTeam(team.id));
        }
        const isOpen = team.id === getCurrentTeamId(state);
        const showChange = team.delete_at ? tellTeamLost(team) : enterFirstTeam();
        return [{type: 'UPDATED_TEAM', data: team}, ...(isOpen ? [showChange] : [])];
    };

/** The user was added to a team. */
export const handleTeamAddedEvent: EventHandler<'added_to_team'> = ({data}) => enterTeam(data.team_id);

/** The signed-in user's roles in a team have changed. */
export const handleUpdateMemberRoleEvent: EventHandler<'memberrole_updated'> = ({data: {member}}) => [
    {type: 'RECEIVED_MY_TEAM_MEMBER', data: member},
    loadRolesIfNeeded(getRoleNames([member])),
];
