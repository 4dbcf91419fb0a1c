/*
 * Joins a team in one request and, only once that has succeeded, gathers the membership and the
 * roles still missing from the store into one batch. The new membership therefore isn't stored
 * before the request for its roles has ended. The caller gets the result of the join itself.
 */
import {type AsyncAction, callServer} from '@/actions/server_call';
import {getMissingRoles} from '@/actions/users/roles';
import {getRoleNames} from '@/model/roles/roles';
import type {TeamMemberRecord} from '@/model/teams/types';
import {type Action, batchActions} from '@/store/actions';

/** Adds the signed-in user to a team that is stored already. Loads the roles that the user gets there. */
export const addUserToTeam =
    (teamId: string, userId: string): AsyncAction<TeamMemberRecord> =>
    async (dispatch, getState) => {
        const result = await dispatch(callServer(client => client.addToTeam(teamId, userId)));
        if (result.data) {
            const actions: Action[] = [
                {type: 'RECEIVED_PROFILE_IN_TEAM', data: {id: teamId, user_id: userId}},
                {type: 'RECEIVED_MY_TEAM_MEMBER', data: result.data},
                {type: 'RECEIVED_MEMBER_IN_TEAM', data: result.data},
            ];
            // Reads the state after the join, so roles that were stored in the meantime aren't
            // requested again.
            const missing = getMissingRoles(getState(), getRoleNames([result.data]));
            if (missing.length) {
                const {data: roles} = await dispatch(
                    callServer(client => client.getRolesByNames(missing), {report: false}),
                );
                actions.push({type: 'RECEIVED_ROLES', data: roles});
            }
            dispatch(batchActions(actions, 'BATCH_ADD_USER_TO_TEAM'));
        }
        return result;
    };
