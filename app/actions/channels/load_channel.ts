import {type AsyncAction, bindClientFunc, callServer, reportFailure} from '@/actions/server_call';
import {fetchRoles, loadRolesIfNeeded} from '@/actions/users/roles';
import type {Client} from '@/client/client';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {getRoleNames} from '@/model/roles/roles';
import {type Action, batchActions} from '@/store/actions';
import type {ChannelWithMember} from '@/store/selectors/channels/channel_lists';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import type {Thunk} from '@/store/store';
import {getReadState, watchMemberships} from './reconcile_channels';
import {countsUnseenAsRead, waitForViewReport} from './view_reports';

const fetchChannel = (clientFunc: (client: Client) => Promise<ChannelRecord>) =>
    bindClientFunc<ChannelRecord>({clientFunc, onSuccess: 'RECEIVED_CHANNEL', onFailure: 'CHANNELS_FAILURE'});

/** Loads a channel into the store. */
export const getChannel = (channelId: string) => fetchChannel(client => client.getChannel(channelId));

/** Loads a channel into the store. With `includeDeleted`, also finds archived channels. */
export const getChannelByName = (teamId: string, channelName: string, includeDeleted = false) =>
    fetchChannel(client => client.getChannelByName(teamId, channelName, includeDeleted));

/**
 * Fetches a channel with the user's membership, without storing them. Tries again if the membership changes during the
 * requests, because the answers may be outdated then.
 */
export const fetchChannelWithMember =
    (channelId: string): AsyncAction<ChannelWithMember> =>
    async (dispatch, getState, services) => {
        await waitForViewReport(services, channelId);
        const stored = getMyChannelMember(getState(), channelId);
        const getChanges = watchMemberships(services);
        const result = await dispatch(
            callServer(
                async client => ({
                    member: await client.getMyChannelMember(channelId),
                    // The channel comes second. If a post is counted in between, its event makes the app fetch both
                    // again.
                    channel: await client.getChannel(channelId),
                }),
                {report: false},
            ),
        );
        const {readIds, leftIds} = getChanges();
        const isOutdated =
            getMyChannelMember(getState(), channelId) !== stored || [...readIds, ...leftIds].includes(channelId);
        return isOutdated ? dispatch(fetchChannelWithMember(channelId)) : result;
    };

/** Returns the actions that store a channel with the user's membership. */
export const receivedChannelWithMember = ({channel, member}: ChannelWithMember): Action[] => [
    {type: 'RECEIVED_CHANNEL', data: channel},
    {type: 'RECEIVED_MY_CHANNEL_MEMBER', data: member},
];

/**
 * Loads a channel with the user's membership and roles, and stores them. Posts that the user has not seen stay unread: see
 * `countsUnseenAsRead`.
 */
export const getChannelAndMyMember =
    (channelId: string): AsyncAction<ChannelWithMember> =>
    async (dispatch, getState) => {
        const result = await dispatch(fetchChannelWithMember(channelId));
        if (!result.data) {
            return dispatch(reportFailure(result.error, {onFailure: 'CHANNELS_FAILURE'}));
        }
        const {channel, member} = result.data;
        const stored = getMyChannelMember(getState(), channelId);
        const seen = stored && dispatch(countsUnseenAsRead(member)) ? getReadState(stored) : {};
        dispatch(batchActions(receivedChannelWithMember({channel, member: {...member, ...seen}})));
        dispatch(loadRolesIfNeeded(getRoleNames([result.data.member])));
        return result;
    };

/**
 * Fetches a channel with the user's membership and roles, and returns the actions that store them. Returns none if the
 * channel can't be loaded.
 */
export const fetchChannelAndMyMember =
    (channelId: string): Thunk<Promise<Action[]>> =>
    async dispatch => {
        const {data: mine} = await dispatch(fetchChannelWithMember(channelId));
        if (!mine) {
            return [];
        }
        const {data: roles = []} = await dispatch(
            callServer(client => fetchRoles(client, [mine.member]), {report: false}),
        );
        return [
            ...receivedChannelWithMember(mine),
            ...(roles.length ? [{type: 'RECEIVED_ROLES', data: roles} as const] : []),
        ];
    };

/** Fetches the user's membership in a channel without storing it. */
export const fetchMyChannelMember = (channelId: string): AsyncAction<ChannelMemberRecord> =>
    callServer(client => client.getMyChannelMember(channelId), {report: false});
