import {type AsyncAction, bindClientFunc, callServer} from '@/actions/server_call';
import {forceLogoutIfNecessary} from '@/actions/session/expired_session';
import type {Client} from '@/client/client';
import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {getAllChannels as getStoredChannels} from '@/store/selectors/channels/channels';

/* These actions load channels from the server, store them, and resolve to them. */

const PER_PAGE: number = General.CHANNELS_CHUNK_SIZE;

const listChannels = (clientFunc: (client: Client) => Promise<ChannelRecord[]>, onRequest?: 'GET_CHANNELS_REQUEST') =>
    bindClientFunc<ChannelRecord[]>({
        clientFunc,
        onRequest,
        onSuccess: ['RECEIVED_CHANNELS', 'GET_CHANNELS_SUCCESS'],
        onFailure: 'GET_CHANNELS_FAILURE',
    });

/** Loads a page of the public channels of a team, also those that the user has not joined. */
export const getChannels = (teamId: string, page = 0, perPage = PER_PAGE) =>
    listChannels(client => client.getChannels(teamId, page, perPage), 'GET_CHANNELS_REQUEST');

/** Loads the channels of a team that match a typed name, without direct and group channels. */
export const autocompleteChannels = (teamId: string, term: string) =>
    listChannels(client => client.autocompleteChannels(teamId, term), 'GET_CHANNELS_REQUEST');

/** Like `autocompleteChannels`, but also finds the user's direct and group channels. */
export const autocompleteChannelsForSearch = (teamId: string, term: string) =>
    listChannels(client => client.autocompleteChannelsForSearch(teamId, term), 'GET_CHANNELS_REQUEST');

/** Searches the channels of a team, also those that the user has not joined. With `archived`, only archived ones. */
export const searchChannels = (teamId: string, term: string, archived = false) =>
    listChannels(
        client => (archived ? client.searchArchivedChannels(teamId, term) : client.searchChannels(teamId, term)),
        'GET_CHANNELS_REQUEST',
    );

const DEFAULT_FIELDS = {
    type: General.OPEN_CHANNEL,
    update_at: 0,
    delete_at: 0,
    last_post_at: 0,
    total_msg_count: 0,
    total_msg_count_root: 0,
};

/**
 * Loads a page of the channels that are shared with other servers. The server sends only a few of their fields; the
 * others keep their stored values.
 */
export const getSharedChannels =
    (teamId: string, page = 0, perPage = PER_PAGE): AsyncAction<ChannelRecord[]> =>
    (dispatch, getState) =>
        dispatch(
            listChannels(async client => {
                const shared = (await client.getSharedChannels(teamId, page, perPage)) ?? [];
                const stored = getStoredChannels(getState());
                return shared.map(channel => {
                    const known = stored[channel.id] ?? DEFAULT_FIELDS;
                    return {...known, ...channel, type: known.type, update_at: known.update_at, shared: true};
                });
            }),
        );

export const getArchivedChannels =
    (teamId: string, page = 0, perPage = PER_PAGE): AsyncAction<ChannelRecord[]> =>
    async dispatch => {
        const result = await dispatch(
            callServer(client => client.getArchivedChannels(teamId, page, perPage), {report: false}),
        );
        if (result.data) {
            dispatch({type: 'RECEIVED_CHANNELS', data: result.data});
        } else {
            dispatch(forceLogoutIfNecessary(result.error));
        }
        return result;
    };
