/*
 * Edits, creates and deletes teams. Patches and full updates leave the storing to `storeTeam`,
 * each under its own action type. Creation and deletion call the server first and touch the store
 * only after it has succeeded, so a failed request leaves the teams as they were and hands the
 * error to the caller.
 */
import {type AsyncAction, callServer} from '@/actions/server_call';
import {handleTeamLeft} from '@/actions/teams/leave_team';
import {storeTeam} from '@/actions/teams/load_teams';
import {selectTeam} from '@/actions/teams/switch_team';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import type {TeamPatch} from '@/client/teams';
import {General} from '@/model/general';
import {getRoleNames} from '@/model/roles/roles';
import type {TeamMemberRecord, TeamRecord} from '@/model/teams/types';
import {batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';

export const patchTeam = (patch: TeamPatch) => storeTeam('PATCHED_TEAM', client => client.patchTeam(patch));

export const updateTeam = (team: TeamRecord) => storeTeam('UPDATED_TEAM', client => client.updateTeam(team));

/** Creates a team with the user as its administrator, and makes it the current one without opening a channel. */
export const createTeam =
    (team: Partial<TeamRecord>): AsyncAction<TeamRecord> =>
    async (dispatch, getState) => {
        const result = await dispatch(callServer(client => client.createTeam(team)));
        if (result.data) {
            // Built here from the new team's id and the current user, as the server's answer is
            // the team alone. The counters start at zero, and the two role names are joined by a
            // space into one string.
            const membership: TeamMemberRecord = {
                team_id: result.data.id,
                user_id: getCurrentUserId(getState()),
                roles: `${General.TEAM_ADMIN_ROLE} ${General.TEAM_USER_ROLE}`,
                delete_at: 0,
                msg_count: 0,
                mention_count: 0,
                msg_count_root: 0,
                mention_count_root: 0,
            };
            // One batch, so that the team, the membership and the selection arrive together and
            // the current team is never one without a stored membership.
            dispatch(
                batchActions(
                    [
                        {type: 'CREATED_TEAM', data: result.data},
                        {type: 'RECEIVED_MY_TEAM_MEMBER', data: membership},
                        selectTeam(result.data.id),
                    ],
                    'BATCH_CREATE_TEAM',
                ),
            );
            dispatch(loadRolesIfNeeded(getRoleNames([membership])));
        }
        return result;
    };

/** Deletes a team for everybody, and switches to another one if it was the current team. */
export const deleteTeam =
    (teamId: string): AsyncAction =>
    async dispatch => {
        const {error} = await dispatch(callServer(client => client.deleteTeam(teamId)));
        if (error) {
            return {error};
        }
        // `handleTeamLeft` gets the action that records the deletion, and is dispatched only once
        // the server has deleted the team.
        dispatch(handleTeamLeft(teamId, {type: 'RECEIVED_TEAM_DELETED', data: {id: teamId}}));
        return {data: true};
    };
