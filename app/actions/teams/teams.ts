/*
 * Thunks that ask the server about teams and memberships and put the answers into the store. Plain
 * lookups hand `bindClientFunc` a client call and the action types for its outcome, while actions
 * that touch several parts of the store make the call themselves and then dispatch one batch.
 * Creating, deleting, adding and removing change the store after the server has agreed, so a
 * refused request leaves teams, memberships and channels as they were. Role definitions are loaded
 * along with new memberships, since a membership holds just their names.
 */
import {type AsyncAction, bindClientFunc, quietCall, serverCall} from '@/actions/frame';
import {getMissingRoles, loadRolesIfNeeded} from '@/actions/users/roles';
import {getStatusesByIds} from '@/actions/users/statuses';
import {getProfilesByIds} from '@/actions/users/users';
import type {Client} from '@/client/client';
import type {TeamPage, TeamPatch} from '@/client/teams';
import {findChannels} from '@/model/channels/channels';
import {General} from '@/model/general';
import {roleNamesOf} from '@/model/roles/roles';
import type {TeamMemberRecord, TeamRecord, TeamStatsRecord, TeamUnreadRecord} from '@/model/teams/types';
import {type Action, batchActions} from '@/store/actions';
import {getAllChannels} from '@/store/selectors/channels';
import {getCurrentTeamId, getCurrentUserId, getMyChannelMemberships} from '@/store/selectors/current';
import {getTeam as getStoredTeam} from '@/store/selectors/teams';
import {getStatusForUserId, getUser} from '@/store/selectors/users';

const {TEAMS_CHUNK_SIZE, TEAM_ADMIN_ROLE, TEAM_USER_ROLE} = General;

export const getMyTeams = () =>
    bindClientFunc<TeamRecord[]>({
        clientFunc: client => client.getMyTeams(),
        onRequest: 'MY_TEAMS_REQUEST',
        onSuccess: ['RECEIVED_TEAMS_LIST', 'MY_TEAMS_SUCCESS'],
        onFailure: 'MY_TEAMS_FAILURE',
    });

export const getTeamsForUser = (userId: string) =>
    bindClientFunc<TeamRecord[]>({
        clientFunc: client => client.getTeamsForUser(userId),
        onRequest: 'GET_TEAMS_REQUEST',
        onSuccess: ['RECEIVED_TEAMS_LIST', 'GET_TEAMS_SUCCESS'],
        onFailure: 'GET_TEAMS_FAILURE',
    });

/**
 * `joinTeam` starts this without waiting for it, so the counts may arrive after the join is
 * reported as done.
 */
export const getMyTeamUnreads = () =>
    bindClientFunc<TeamUnreadRecord[]>({
        clientFunc: client => client.getMyTeamUnreads(),
        onSuccess: 'RECEIVED_MY_TEAM_UNREADS',
    });

/**
 * Pages count from 0, so with the defaults this loads the first `TEAMS_CHUNK_SIZE` members.
 */
export const getTeamMembers = (teamId: string, page = 0, perPage = TEAMS_CHUNK_SIZE) =>
    bindClientFunc<TeamMemberRecord[]>({
        clientFunc: client => client.getTeamMembers(teamId, page, perPage),
        onSuccess: 'RECEIVED_MEMBERS_IN_TEAM',
    });

export const getTeamStats = (teamId: string) =>
    bindClientFunc<TeamStatsRecord>({
        clientFunc: client => client.getTeamStats(teamId),
        onSuccess: 'RECEIVED_TEAM_STATS',
    });

/**
 * The union limits callers to action types that carry one whole team, which is what each of these
 * requests returns.
 */
const storeTeam = (
    onSuccess: 'RECEIVED_TEAM' | 'PATCHED_TEAM' | 'UPDATED_TEAM',
    clientFunc: (client: Client) => Promise<TeamRecord>,
) => bindClientFunc<TeamRecord>({clientFunc, onSuccess});

export const getTeam = (teamId: string) => storeTeam('RECEIVED_TEAM', client => client.getTeam(teamId));
export const getTeamByName = (name: string) => storeTeam('RECEIVED_TEAM', client => client.getTeamByName(name));
export const patchTeam = (patch: TeamPatch) => storeTeam('PATCHED_TEAM', client => client.patchTeam(patch));
export const updateTeam = (team: TeamRecord) => storeTeam('UPDATED_TEAM', client => client.updateTeam(team));

export const getTeams =
    (page = 0, perPage = TEAMS_CHUNK_SIZE, includeTotalCount = false): AsyncAction<TeamRecord[] | TeamPage> =>
    async dispatch => {
        const result = await dispatch(
            serverCall<TeamRecord[] | TeamPage>(client => client.getTeams(page, perPage, includeTotalCount)),
        );
        if (result.data) {
            // The answer is either a bare list or a page with a total. A bare list has no `teams`
            // key, so it is wrapped here and `total_count` stays undefined.
            const {teams, total_count} = 'teams' in result.data ? result.data : {teams: result.data};
            const actions: Action[] = [{type: 'RECEIVED_TEAMS_LIST', data: teams}, {type: 'GET_TEAMS_SUCCESS'}];
            // Compared with undefined rather than tested for truth, so that a total of 0 is stored
            // as well.
            if (total_count !== undefined) {
                actions.push({type: 'RECEIVED_TOTAL_TEAM_COUNT', data: total_count});
            }
            dispatch(batchActions(actions, 'BATCH_GET_TEAMS'));
        }
        return result;
    };

export const getMyTeamMembers = (): AsyncAction<TeamMemberRecord[]> => async dispatch => {
    const result = await dispatch(
        bindClientFunc<TeamMemberRecord[]>({
            clientFunc: client => client.getMyTeamMembers(),
            onSuccess: 'RECEIVED_MY_TEAM_MEMBERS',
        }),
    );
    if (result.data) {
        // Not awaited: callers get the memberships at once, and the roles follow.
        dispatch(loadRolesIfNeeded(roleNamesOf(result.data)));
    }
    return result;
};

/** Fetches the user as well, as far as the store doesn't know them. */
export const getTeamMember =
    (teamId: string, userId: string): AsyncAction<TeamMemberRecord> =>
    async (dispatch, getState) => {
        const state = getState();
        // Started before the lookups below and awaited after them, so that the requests run side
        // by side. The profile and status are asked for even if the membership turns out not to
        // exist.
        const request = dispatch(serverCall(client => client.getTeamMember(teamId, userId)));
        if (userId !== getCurrentUserId(state)) {
            if (!getUser(state, userId)) {
                dispatch(getProfilesByIds([userId]));
            }
            if (!getStatusForUserId(state, userId)) {
                dispatch(getStatusesByIds([userId]));
            }
        }
        const result = await request;
        if (result.data) {
            // The action takes a list of members, hence the single one in an array.
            dispatch({type: 'RECEIVED_MEMBERS_IN_TEAM', data: [result.data]});
        }
        return result;
    };

/** The new team becomes the current one, and its founder the administrator. */
export const createTeam =
    (team: Partial<TeamRecord>): AsyncAction<TeamRecord> =>
    async (dispatch, getState) => {
        const result = await dispatch(serverCall(client => client.createTeam(team)));
        if (result.data) {
            // The server answers with the team alone, so the founder's membership is put together
            // here. A new team has nothing unread, so its counts start at 0, and the roles are one
            // string of names separated by a space, as in "team_admin team_user".
            const membership: TeamMemberRecord = {
                team_id: result.data.id,
                user_id: getCurrentUserId(getState()),
                roles: `${TEAM_ADMIN_ROLE} ${TEAM_USER_ROLE}`,
                delete_at: 0,
                msg_count: 0,
                mention_count: 0,
                msg_count_root: 0,
                mention_count_root: 0,
            };
            // One batch, so that the team is not selected before the store has both it and the
            // user's membership.
            dispatch(
                batchActions(
                    [
                        {type: 'CREATED_TEAM', data: result.data},
                        {type: 'RECEIVED_MY_TEAM_MEMBER', data: membership},
                        {type: 'SELECT_TEAM', data: result.data.id},
                    ],
                    'BATCH_CREATE_TEAM',
                ),
            );
            dispatch(loadRolesIfNeeded(roleNamesOf([membership])));
        }
        return result;
    };

export const deleteTeam =
    (teamId: string): AsyncAction =>
    async (dispatch, getState, {events}) => {
        const {error} = await dispatch(serverCall(client => client.deleteTeam(teamId)));
        if (error) {
            return {error};
        }
        // Read before the batch below, which removes the team and may change what counts as
        // current.
        const wasCurrent = teamId === getCurrentTeamId(getState());
        const actions: Action[] = [{type: 'RECEIVED_TEAM_DELETED', data: {id: teamId}}];
        if (wasCurrent) {
            // Placed in front, so that the open channel is cleared before its team goes.
            actions.unshift({type: 'SELECT_CHANNEL', data: ''});
        }
        dispatch(batchActions(actions, 'BATCH_DELETE_TEAM'));
        if (wasCurrent) {
            // Another team is chosen upon this, which must not find the deleted one.
            events.emit('leave_team');
        }
        return {data: true};
    };

/** The signed-in user's own way into a team. Its roles come along, as they decide what the user finds there. */
export const addUserToTeam =
    (teamId: string, userId: string): AsyncAction<TeamMemberRecord> =>
    async (dispatch, getState) => {
        const result = await dispatch(serverCall(client => client.addToTeam(teamId, userId)));
        if (result.data) {
            const actions: Action[] = [
                {type: 'RECEIVED_PROFILE_IN_TEAM', data: {id: teamId, user_id: userId}},
                {type: 'RECEIVED_MY_TEAM_MEMBER', data: result.data},
                {type: 'RECEIVED_MEMBER_IN_TEAM', data: result.data},
            ];
            // Asks for the roles the store lacks. If it has them all, the request is skipped and
            // the batch goes out at once.
            const missing = getMissingRoles(getState(), roleNamesOf([result.data]));
            if (missing.length) {
                // Awaited, unlike in `createTeam`, so that the membership does not reach the store
                // while its roles are still on their way.
                const {data: roles} = await dispatch(quietCall(client => client.getRolesByNames(missing)));
                actions.push({type: 'RECEIVED_ROLES', data: roles});
            }
            dispatch(batchActions(actions, 'BATCH_ADD_USER_TO_TEAM'));
        }
        return result;
    };

export const removeUserFromTeam =
    (teamId: string, userId: string): AsyncAction =>
    async (dispatch, getState) => {
        const {error} = await dispatch(serverCall(client => client.removeFromTeam(teamId, userId)));
        if (error) {
            return {error};
        }
        // Taken after the server's answer and used for the whole batch, so that team, memberships
        // and channels are read from the same moment.
        const state = getState();
        const actions: Action[] = [
            {type: 'RECEIVED_PROFILE_NOT_IN_TEAM', data: {id: teamId, user_id: userId}},
            {type: 'REMOVE_MEMBER_FROM_TEAM', data: {team_id: teamId, user_id: userId}},
        ];
        // For another user the two actions above are enough. The signed-in user also loses the
        // team itself and its channels.
        if (userId === getCurrentUserId(state)) {
            actions.push({type: 'LEAVE_TEAM', data: getStoredTeam(state, teamId)});
            // Goes through the channels the user is a member of, not all stored ones. Direct and
            // group channels have an empty team id, so they fail the comparison and are kept.
            for (const channel of findChannels(getAllChannels(state), Object.keys(getMyChannelMemberships(state)))) {
                if (channel.team_id === teamId) {
                    actions.push({type: 'LEAVE_CHANNEL', data: {...channel, user_id: userId}});
                }
            }
            // The open channel is cleared if the team left is the current one. Leaving a team in
            // the background does not disturb the screen.
            if (teamId === getCurrentTeamId(state)) {
                actions.push({type: 'SELECT_CHANNEL', data: ''});
            }
        }
        dispatch(batchActions(actions, 'BATCH_REMOVE_USER_FROM_TEAM'));
        return {data: true};
    };

export const joinTeam =
    (teamId: string): AsyncAction =>
    async (dispatch, getState) => {
        dispatch({type: 'JOIN_TEAM_REQUEST'});
        const userId = getCurrentUserId(getState());
        // On failure `serverCall` dispatches the given type, which ends the request begun above.
        // That is why the error branch only returns.
        const {error} = await dispatch(
            serverCall(client => client.addToTeam(teamId, userId), {onFailure: 'JOIN_TEAM_FAILURE'}),
        );
        if (error) {
            return {error};
        }
        dispatch(getMyTeamUnreads());
        // Both requests end before success is announced, so that whoever waits for it does not run
        // ahead of the team and the membership.
        await Promise.all([dispatch(getTeam(teamId)), dispatch(getMyTeamMembers())]);
        dispatch({type: 'JOIN_TEAM_SUCCESS'});
        return {data: true};
    };

/**
 * Sets the current team and leaves the current channel alone. Takes an id or a whole record.
 */
export const selectTeam =
    (team: string | TeamRecord): AsyncAction =>
    async dispatch => {
        dispatch({type: 'SELECT_TEAM', data: typeof team === 'string' ? team : team.id});
        return {data: true};
    };
