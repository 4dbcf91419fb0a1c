import {type AsyncAction, bindClientFunc, callServer} from '@/actions/server_call';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import type {Client} from '@/client/client';
import type {TeamPage} from '@/client/teams';
import {General} from '@/model/general';
import {getRoleNames} from '@/model/roles/roles';
import type {TeamMemberRecord, TeamRecord, TeamStatsRecord, TeamUnreadRecord} from '@/model/teams/types';
import {type Action, batchActions} from '@/store/actions';

/* These actions load data of teams from the server, store it, and resolve to it. */

const {TEAMS_CHUNK_SIZE} = General;

export const getMyTeams = () =>
    bindClientFunc<TeamRecord[]>({
        clientFunc: client => client.getMyTeams(),
        onRequest: 'MY_TEAMS_REQUEST',
        onSuccess: ['RECEIVED_TEAMS_LIST', 'MY_TEAMS_SUCCESS'],
        onFailure: 'MY_TEAMS_FAILURE',
    });

/** Loads the unread counts of all the user's teams. */
export const getMyTeamUnreads = () =>
    bindClientFunc<TeamUnreadRecord[]>({
        clientFunc: client => client.getMyTeamUnreads(),
        onSuccess: 'RECEIVED_MY_TEAM_UNREADS',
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
