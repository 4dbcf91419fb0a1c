import {type AsyncAction, callServer, withRetry} from '@/actions/server_call';
import type {Client} from '@/client/client';
import type {TeamRecord} from '@/model/teams/types';
import {type Action, batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {getCurrentTeam} from '@/store/selectors/teams';
import type {RetryPolicy} from '@/utils/retry';

/** Loads the groups for mentions in a team: its own groups when it is group-constrained, otherwise all of the server. */
async function fetchGroups(client: Client, {id, group_constrained}: TeamRecord, since: number): Promise<Action[]> {
    const [inChannels, ofTeam, all] = await Promise.all([
        client.getAllGroupsAssociatedToChannelsInTeam(id, true),
        group_constrained ? client.getAllGroupsAssociatedToTeam(id, true) : undefined,
        group_constrained ? undefined : client.getGroups(false, 0, 0, since),
    ]);
    const actions: Action[] = [];
    if (inChannels.groups) {
        const data = {groupsByChannelId: inChannels.groups};
        actions.push({type: 'RECEIVED_ALL_GROUPS_ASSOCIATED_TO_CHANNELS_IN_TEAM', data});
    }
    if (ofTeam) {
        actions.push({type: 'RECEIVED_ALL_GROUPS_ASSOCIATED_TO_TEAM', data: {...ofTeam, teamID: id}});
    }
    if (all) {
        actions.push({type: 'RECEIVED_GROUPS', data: all});
    }
    return actions;
}

/**
 * Loads the groups for mentions in the current team, and those of the user. After a reconnect, only changed groups are
 * requested, but always all groups that are linked to the team or its channels. Does nothing without a current team.
 */
export const loadGroupData =
    (isReconnect = false, retryPolicy?: RetryPolicy): AsyncAction =>
    async (dispatch, getState) => {
        const state = getState();
        const team = getCurrentTeam(state);
        if (!team) {
            return {data: true};
        }
        const since = isReconnect ? state.websocket.lastDisconnectAt : 0;
        const {data: actions, error} = await dispatch(
            withRetry(
                callServer(client => fetchGroups(client, team, since), {report: false}),
                retryPolicy,
            ),
        );
        if (!actions) {
            return {error};
        }
        const {data: mine} = await dispatch(
            callServer(client => client.getGroupsByUserId(getCurrentUserId(state)), {report: false}),
        );
        if (mine?.length) {
            actions.push({type: 'RECEIVED_MY_GROUPS', data: mine});
        }
        if (actions.length) {
            dispatch(batchActions(actions, 'BATCH_GROUP_DATA'));
        }
        return {data: true};
    };
