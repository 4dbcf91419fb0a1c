import {type MyChannels, reconcile, requestMyChannels, watchMemberships} from '@/actions/channels/reconcile_channels';
import {recountChannels} from '@/actions/channels/recount_channel';
import {type AsyncAction, callServer} from '@/actions/server_call';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import type {ChannelMemberRecord} from '@/model/channels/types';
import {getRoleNames} from '@/model/roles/roles';
import {batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';

/* Loads the user's channels in a team. `loadChannelsForTeam` also loads what the sidebar shows of them. */

/** Stores the received memberships in place of all stored ones in the team. */
const load =
    (teamId: string, request: AsyncAction<MyChannels>): AsyncAction<MyChannels> =>
    async (dispatch, getState, services) => {
        const stateAtRequest = getState();
        const getChanges = watchMemberships(services);
        const result = await dispatch(request);
        if (result.data) {
            const {channels, members: received} = result.data;
            const currentUserId = getCurrentUserId(getState());
            const answer = {stateAtRequest, ...getChanges(), members: received};
            const {members, previousIds, outdatedIds} = reconcile(getState(), teamId, answer);
            dispatch(
                batchActions([
                    {type: 'RECEIVED_CHANNELS', data: channels},
                    {type: 'RECEIVED_MY_CHANNEL_MEMBERS', data: members, remove: previousIds, currentUserId},
                ]),
            );
            dispatch(loadRolesIfNeeded(getRoleNames(received)));
            dispatch(recountChannels(outdatedIds));
        }
        return result;
    };

/**
 * Loads the user's channels in a team, direct and group channels included. The received memberships replace the stored
 * ones of the team.
 */
export const fetchMyChannelsAndMembers =
    (teamId: string): AsyncAction<MyChannels> =>
    async (dispatch, getState) => {
        dispatch({type: 'CHANNELS_REQUEST'});
        const request = callServer(requestMyChannels(getState(), teamId), {onFailure: 'CHANNELS_FAILURE'});
        const result = await dispatch(load(teamId, request));
        if (result.data) {
            dispatch({type: 'CHANNELS_SUCCESS'});
        }
        return result;
    };

/** Like `fetchMyChannelsAndMembers`, but loads the memberships only. */
export const getMyChannelMembers =
    (teamId: string): AsyncAction<ChannelMemberRecord[]> =>
    async dispatch => {
        const request = callServer(async client => ({
            channels: [],
            members: await client.getMyChannelMembers(teamId),
        }));
        const {data, error} = await dispatch(load(teamId, request));
        return data ? {data: data.members} : {error};
    };
