import {type AsyncAction, bindClientFunc, callServer, reportFailure, withRetry} from '@/actions/server_call';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import type {Client} from '@/client/client';
import type {ChannelRecord} from '@/model/channels/types';
import {roleNamesOf} from '@/model/roles/roles';
import {perServices} from '@/services';
import {batchActions} from '@/store/actions';
import type {MyChannel} from '@/store/selectors/channels/channel_lists';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import type {Thunk} from '@/store/store';
import {watchReadings, whenReadingIsTold} from './mark_channel_read';

const fetchChannel = (clientFunc: (client: Client) => Promise<ChannelRecord>) =>
    bindClientFunc<ChannelRecord>({clientFunc, onSuccess: 'RECEIVED_CHANNEL', onFailure: 'CHANNELS_FAILURE'});

export const getChannel = (channelId: string) => fetchChannel(client => client.getChannel(channelId));

export const getChannelByName = (teamId: string, channelName: string, includeDeleted = false) =>
    fetchChannel(client => client.getChannelByName(teamId, channelName, includeDeleted));

export const getChannelByNameAndTeamName =
    (teamName: string, channelName: string, includeDeleted = false): AsyncAction<ChannelRecord> =>
    async dispatch => {
        const {data: team, error} = await dispatch(
            callServer(client => client.getTeamByName(teamName), {onFailure: 'GET_TEAMS_FAILURE'}),
        );
        if (!team) {
            return {error};
        }
        const result = await dispatch(
            callServer(client => client.getChannelByName(team.id, channelName, includeDeleted), {
                onFailure: 'CHANNELS_FAILURE',
            }),
        );
        if (result.data) {
            dispatch(
                batchActions([
                    {type: 'RECEIVED_TEAM', data: team},
                    {type: 'RECEIVED_CHANNEL', data: result.data},
                ]),
            );
        }
        return result;
    };

/**
 * Asks for a channel with the user's membership, and anew when that changes meanwhile: the answer may not know what the
 * user has read there. The store is left to the caller.
 */
export const fetchMyChannel =
    (channelId: string): AsyncAction<MyChannel> =>
    async (dispatch, getState, services) => {
        await whenReadingIsTold(services, channelId);
        const known = getMyChannelMember(getState(), channelId);
        const getReadings = watchReadings(services);
        const result = await dispatch(
            callServer(
                async client => {
                    // A post that comes in between is in the channel's counts before its event, which asks for both anew.
                    const member = await client.getMyChannelMember(channelId);
                    return {member, channel: await client.getChannel(channelId)};
                },
                {report: false},
            ),
        );
        const isStillSo = getMyChannelMember(getState(), channelId) === known && !getReadings().includes(channelId);
        return isStillSo ? result : dispatch(fetchMyChannel(channelId));
    };

export const getChannelAndMyMember =
    (channelId: string): AsyncAction<MyChannel> =>
    async dispatch => {
        const result = await dispatch(fetchMyChannel(channelId));
        if (!result.data) {
            return dispatch(reportFailure(result.error, {onFailure: 'CHANNELS_FAILURE'}));
        }
        const {channel, member} = result.data;
        dispatch(
            batchActions([
                {type: 'RECEIVED_CHANNEL', data: channel},
                {type: 'RECEIVED_MY_CHANNEL_MEMBER', data: member},
            ]),
        );
        dispatch(loadRolesIfNeeded(roleNamesOf([member])));
        return result;
    };

const recountsOf = perServices(() => new Set<string>());

/** Asks for a channel again whose counts may have missed something. */
export const recountChannel =
    (channelId: string): Thunk<Promise<void>> =>
    async (dispatch, _getState, services) => {
        const recounts = recountsOf(services);
        if (!recounts.has(channelId)) {
            recounts.add(channelId);
            await dispatch(withRetry(getChannelAndMyMember(channelId)));
            recounts.delete(channelId);
        }
    };
