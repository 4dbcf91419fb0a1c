import {type AsyncAction, bindClientFunc, callServer} from '@/actions/server_call';
import {getProfilesByIds} from '@/actions/users/profiles';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import {getStatusesByIds} from '@/actions/users/statuses';
import type {Client} from '@/client/client';
import type {TeamPage} from '@/client/teams';
import {General} from '@/model/general';
import {getRoleNames} from '@/model/roles/roles';
import type {TeamMemberRecord, TeamRecord, TeamStatsRecord, TeamUnreadRecord} from '@/model/teams/types';
import {type Action, batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {getStatusForUserId, getUser} from '@/store/selectors/users/users';

/* These actions load data of teams from the server, store it, and resolve to it. */

const {TEAMS_CHUNK_SIZE} = General;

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

/** Loads the unread counts of all the user's teams. */
export const getMyTeamUnreads = () =>
    bindClientFunc<TeamUnreadRecord[]>({
        clientFunc: client => client.getMyTeamUnreads(),
        onSuccess: 'RECEIVED_MY_TEAM_UNREADS',
    });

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

/** Runs a request for one team, and stores the response with the action type `onSuccess`. */
export const storeTeam = (
    onSuccess: 'RECEIVED_TEAM' | 'PATCHED_TEAM' | 'UPDATED_TEAM',
    clientFunc: (client: Client) => Promise<TeamRecord>,
) => bindClientFunc<TeamRecord>({clientFunc, onSuccess});

export const getTeam = (teamId: string) => storeTeam('RECEIVED_TEAM', client => client.getTeam(teamId));

export const getTeamByName = (name: string) => storeTeam('RECEIVED_TEAM', client => client.getTeamByName(name));

/** Loads a page of the server's teams. With `includeTotalCount`, also loads the total number of teams. */
export const getTeams =
    <Total extends boolean = false>(
        page = 0,
        perPage = TEAMS_CHUNK_SIZE,
        includeTotalCount = false as Total,
    ): AsyncAction<Total extends true ? TeamPage : TeamRecord[]> =>
    async dispatch => {
        const result = await dispatch(callServer(client => client.getTeams(page, perPage, includeTotalCount)));
        if (result.data) {
            const answer: TeamPage | TeamRecord[] = result.data;
            const {teams, total_count} = 'teams' in answer ? answer : {teams: answer};
            const actions: Action[] = [{type: 'RECEIVED_TEAMS_LIST', data: teams}, {type: 'GET_TEAMS_SUCCESS'}];
            if (total_count !== undefined) {
                actions.push({type: 'RECEIVED_TOTAL_TEAM_COUNT', data: total_count});
            }
            dispatch(batchActions(actions, 'BATCH_GET_TEAMS'));
        }
        return result;
    };

/** Loads the signed-in user's memberships in all teams, and the roles in them. */
export const getMyTeamMembers = (): AsyncAction<TeamMemberRecord[]> => async dispatch => {
    const result = await dispatch(
        bindClientFunc<TeamMemberRecord[]>({
            clientFunc: client => client.getMyTeamMembers(),
            onSuccess: 'RECEIVED_MY_TEAM_MEMBERS',
        }),
    );
    if (result.data) {
        dispatch(loadRolesIfNeeded(getRoleNames(result.data)));
    }
    return result;
};

/** Loads a user's membership in a team. Also loads the user's profile and status if they are not stored. */
export const getTeamMember =
    (teamId: string, userId: string): AsyncAction<TeamMemberRecord> =>
    async (dispatch, getState) => {
        const state = getState();
        const request = dispatch(callServer(client => client.getTeamMember(teamId, userId)));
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
            dispatch({type: 'RECEIVED_MEMBERS_IN_TEAM', data: [result.data]});
        }
        return result;
    };
