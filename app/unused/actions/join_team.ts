/*
 * Joins a team in steps: it marks the request as started, adds the user on the server, then loads
 * what the store needs. If adding fails, nothing is loaded and the error is returned.
 */
import {type AsyncAction, callServer, requestData} from '@/actions/server_call';
import {getMyTeamMembers, getMyTeamUnreads} from '@/actions/teams/load_teams';
import {getCurrentUserId} from '@/store/selectors/current';
import {getTeam} from '@/unused/actions/load_teams';

/** Adds the signed-in user to any team. Loads the team itself, and the user's memberships and unread counts. */
export const joinTeam =
    (teamId: string): AsyncAction =>
    async (dispatch, getState) => {
        dispatch(requestData('JOIN_TEAM_REQUEST'));
        const userId = getCurrentUserId(getState());
        const {error} = await dispatch(
            callServer(client => client.addToTeam(teamId, userId), {onFailure: 'JOIN_TEAM_FAILURE'}),
        );
        if (error) {
            return {error};
        }
        // The unread counts are not awaited and may arrive after the success is stored.
        dispatch(getMyTeamUnreads());
        await Promise.all([dispatch(getTeam(teamId)), dispatch(getMyTeamMembers())]);
        dispatch(requestData('JOIN_TEAM_SUCCESS'));
        return {data: true};
    };
