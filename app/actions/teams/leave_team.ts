import {selectChannel} from '@/actions/channels/channel_view';
import {removeLostChannels} from '@/actions/channels/lost_channels';
import {type AsyncAction, callServer} from '@/actions/server_call';
import type {TeamRecord} from '@/model/teams/types';
import {perServices} from '@/services';
import {type Action, batchActions} from '@/store/actions';
import {getChannelsOfAllMyTeams} from '@/store/selectors/channels/channels';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getCurrentTeam, getTeam} from '@/store/selectors/teams';
import type {Thunk} from '@/store/store';
import {byId} from '@/utils/records';
import {selectDefaultTeam} from './switch_team';

/**
 * Removes the user's memberships in a team and its channels from the store, after the server has ended them. Switches
 * to another team if it was the current one. Posts that failed to be sent become drafts, and an alert says so.
 * `records` are further actions for the same store update.
 */
export const handleTeamLeft =
    (teamId: string, ...records: Action[]): Thunk =>
    (dispatch, getState) => {
        const state = getState();
        const isCurrent = teamId === getCurrentTeamId(state);
        const channels = getChannelsOfAllMyTeams(state).filter(({team_id}) => team_id === teamId);
        const actions: Action[] = [
            ...records,
            {type: 'LEAVE_TEAM', data: getTeam(state, teamId)},
            ...dispatch(removeLostChannels(channels.map(byId))),
            ...(isCurrent ? [{type: 'SELECT_TEAM', data: ''} as const, selectChannel('')] : []),
        ];
        dispatch(batchActions(actions, 'BATCH_LEAVE_TEAM'));
        if (isCurrent) {
            dispatch(selectDefaultTeam());
        }
    };

/** The ids of the teams that this device is leaving. The server's event about it is the same as after a removal. */
const teamsBeingLeftOf = perServices('teams being left', () => new Set<string>());

/**
 * Tells the user that another team opens in place of a lost one. Otherwise, they could go on writing there without
 * noticing.
 */
export const tellTeamLost =
    ({display_name: channelName}: TeamRecord): Thunk =>
    (_dispatch, _getState, {tell}) => {
        tell({title: 'mobile.user_removed.title', text: 'mobile.user_removed.team_message', values: {channelName}});
    };

/** Like `handleTeamLeft`, for a user who was removed by somebody else. Tells the user if it was the current team. */
export const handleRemovedFromTeam =
    (teamId: string): Thunk =>
    (dispatch, getState, services) => {
        const team = getCurrentTeam(getState());
        dispatch(handleTeamLeft(teamId));
        if (team?.id === teamId && !teamsBeingLeftOf(services).has(teamId)) {
            dispatch(tellTeamLost(team));
        }
    };

/** Removes a user from a team on the server. For the signed-in user, also runs `handleTeamLeft`. */
export const removeUserFromTeam =
    (teamId: string, userId: string): AsyncAction =>
    async (dispatch, getState, services) => {
        const isSelf = userId === getCurrentUserId(getState());
        if (isSelf) {
            teamsBeingLeftOf(services).add(teamId);
        }
        const {error} = await dispatch(callServer(client => client.removeFromTeam(teamId, userId)));
        teamsBeingLeftOf(services).delete(teamId);
        if (error) {
            return {error};
        }
        const records: Action[] = [
            {type: 'RECEIVED_PROFILE_NOT_IN_TEAM', data: {id: teamId, user_id: userId}},
            {type: 'REMOVE_MEMBER_FROM_TEAM', data: {team_id: teamId, user_id: userId}},
        ];
        if (isSelf) {
            dispatch(handleTeamLeft(teamId, ...records));
        } else {
            dispatch(batchActions(records));
        }
        return {data: true};
    };
