import {type AsyncAction, serverCall} from '@/actions/frame';
import {findChannels} from '@/model/channels/channels';
import {type Action, batchActions} from '@/store/actions';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentTeamId, getCurrentUserId, getMyChannelMemberships} from '@/store/selectors/current';
import {getCurrentTeam, getTeam} from '@/store/selectors/teams';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {selectDefaultTeam} from './select_team';

/** The team is gone with all of the user's channels there, and from the screen. */
function leaveRecords(state: GlobalState, teamId: string): Action[] {
    const user_id = getCurrentUserId(state);
    const channels = findChannels(getAllChannels(state), Object.keys(getMyChannelMemberships(state)));
    return [
        {type: 'LEAVE_TEAM', data: getTeam(state, teamId)},
        ...channels
            .filter(({team_id}) => team_id === teamId)
            .map((channel): Action => ({type: 'LEAVE_CHANNEL', data: {...channel, user_id}})),
        ...(teamId === getCurrentTeamId(state)
            ? ([
                  {type: 'SELECT_TEAM', data: ''},
                  {type: 'SELECT_CHANNEL', data: ''},
              ] as const)
            : []),
    ];
}

/** For a user who is in a team no more, whoever has seen to that. Another team takes its place on the screen. */
export const loseTeam =
    (teamId: string, ...records: Action[]): Thunk =>
    (dispatch, getState) => {
        const wasCurrent = teamId === getCurrentTeamId(getState());
        dispatch(batchActions([...records, ...leaveRecords(getState(), teamId)], 'BATCH_LEAVE_TEAM'));
        if (wasCurrent) {
            dispatch(selectDefaultTeam());
        }
    };

/** The same for a user who has no part in it, and learns why there is another team on the screen. */
export const beRemovedFromTeam =
    (teamId: string): Thunk =>
    (dispatch, getState, {tell}) => {
        const team = getCurrentTeam(getState());
        dispatch(loseTeam(teamId));
        if (team?.id === teamId) {
            tell({
                title: 'mobile.user_removed.title',
                text: 'mobile.user_removed.team_message',
                values: {channelName: team.display_name},
            });
        }
    };

export const removeUserFromTeam =
    (teamId: string, userId: string): AsyncAction =>
    async (dispatch, getState) => {
        const {error} = await dispatch(serverCall(client => client.removeFromTeam(teamId, userId)));
        if (error) {
            return {error};
        }
        const records: Action[] = [
            {type: 'RECEIVED_PROFILE_NOT_IN_TEAM', data: {id: teamId, user_id: userId}},
            {type: 'REMOVE_MEMBER_FROM_TEAM', data: {team_id: teamId, user_id: userId}},
        ];
        if (userId === getCurrentUserId(getState())) {
            dispatch(loseTeam(teamId, ...records));
        } else {
            dispatch(batchActions(records));
        }
        return {data: true};
    };
