/*
 * Loads channels regardless of the user's own teams: pages of all channels, with or without their
 * total number, and a single channel by names or by id. The paged loaders share their request and
 * failure steps but store their results differently, since one receives a list and the other an
 * object. The lookup by names needs two requests in a row, because the channel is searched by the
 * id of its team.
 */
import {type AsyncAction, bindClientFunc, callServer} from '@/actions/server_call';
import type {ChannelPage} from '@/client/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {batchActions} from '@/store/actions';

/**
 * Holds no success step, because the two loaders that spread it report success in different ways.
 */
const ALL_CHANNELS_STEPS = {onRequest: 'GET_ALL_CHANNELS_REQUEST', onFailure: 'GET_ALL_CHANNELS_FAILURE'} as const;

/**
 * Loads a page of the channels of all teams. `notAssociatedToGroup` is the id of a group whose channels are left out.
 */
export const getAllChannels = (
    page = 0,
    perPage: number = General.CHANNELS_CHUNK_SIZE,
    notAssociatedToGroup = '',
    excludeDefaultChannels = false,
) =>
    bindClientFunc<ChannelRecord[]>({
        ...ALL_CHANNELS_STEPS,
        clientFunc: client => client.getAllChannels(page, perPage, {notAssociatedToGroup, excludeDefaultChannels}),
        onSuccess: ['RECEIVED_ALL_CHANNELS', 'GET_ALL_CHANNELS_SUCCESS'],
    });

/** Like `getAllChannels`, but also loads the total number of channels. */
export const getAllChannelsWithCount =
    (
        page = 0,
        perPage: number = General.CHANNELS_CHUNK_SIZE,
        notAssociatedToGroup = '',
        excludeDefaultChannels = false,
    ): AsyncAction<ChannelPage> =>
    async dispatch => {
        const result = await dispatch(
            bindClientFunc<ChannelPage>({
                ...ALL_CHANNELS_STEPS,
                clientFunc: client =>
                    client.getAllChannels(page, perPage, {
                        notAssociatedToGroup,
                        excludeDefaultChannels,
                        includeTotalCount: true,
                    }),
            }),
        );
        // The answer wraps the channels together with the count, so it can't be passed on as one
        // action's data. It is split here: the list goes out as `RECEIVED_ALL_CHANNELS`, as in
        // `getAllChannels`, and the number under its own type.
        if (result.data) {
            dispatch(
                batchActions([
                    {type: 'RECEIVED_ALL_CHANNELS', data: result.data.channels},
                    {type: 'GET_ALL_CHANNELS_SUCCESS'},
                    {type: 'RECEIVED_TOTAL_CHANNEL_COUNT', data: result.data.total_count},
                ]),
            );
        }
        return result;
    };

/** Loads a channel and its team into the store. With `includeDeleted`, also finds archived channels. */
export const getChannelByNameAndTeamName =
    (teamName: string, channelName: string, includeDeleted = false): AsyncAction<ChannelRecord> =>
    async dispatch => {
        const {data: team, error} = await dispatch(
            callServer(client => client.getTeamByName(teamName), {onFailure: 'GET_TEAMS_FAILURE'}),
        );
        // Without the team there is no id to search by, so the second request is skipped.
        if (!team) {
            return {error};
        }
        const result = await dispatch(
            callServer(client => client.getChannelByName(team.id, channelName, includeDeleted), {
                onFailure: 'CHANNELS_FAILURE',
            }),
        );
        // The team is stored only now, along with its channel. If the channel is not found, the
        // team that was already fetched stays out of the store too.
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

/** Fetches a channel without storing it. */
export const fetchMyChannel = (channelId: string): AsyncAction<ChannelRecord> =>
    callServer(client => client.getChannel(channelId), {report: false});
