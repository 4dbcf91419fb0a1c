import {type AsyncAction, quietCall, serverCall} from '@/actions/frame';
import {getMissingRoles} from '@/actions/users/roles';
import {roleNamesOf} from '@/model/roles/roles';
import type {TeamMemberRecord} from '@/model/teams/types';
import {type Action, batchActions} from '@/store/actions';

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
            const missing = getMissingRoles(getState(), roleNamesOf([result.data]));
            if (missing.length) {
                const {data: roles} = await dispatch(quietCall(client => client.getRolesByNames(missing)));
                actions.push({type: 'RECEIVED_ROLES', data: roles});
            }
            dispatch(batchActions(actions, 'BATCH_ADD_USER_TO_TEAM'));
        }
        return result;
    };
