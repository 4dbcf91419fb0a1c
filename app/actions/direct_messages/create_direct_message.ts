import {buildMembership} from '@/actions/channels/channel_members';
import {handleSelectChannel, startNavigation} from '@/actions/channels/switch_channel';
import {type AsyncAction, callServer} from '@/actions/server_call';
import {addChannelToInitialCategory} from '@/actions/sidebar/place_channel';
import {getProfilesByIds} from '@/actions/users/profiles';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import {getStatusesByIds} from '@/actions/users/statuses';
import type {Client} from '@/client/client';
import {getDirectChannelName} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {getRoleNames} from '@/model/roles/roles';
import {type Action, batchActions} from '@/store/actions';
import {getChannelByName, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {markGroupChannelOpen, toggleDMChannel} from './show_direct_message';

/*
 * This folder handles direct and group channels. This file creates and opens them, show_direct_message.ts shows
 * and hides them in the sidebar, and load_direct_messages.ts loads their members.
 */

/** Fetches the membership if the "created" channel has posts: it existed before, and the user may have read some. */
const getMembership =
    (channel: ChannelRecord): Thunk<Promise<ChannelMemberRecord>> =>
    async (dispatch, getState) => {
        const stored = getMyChannelMember(getState(), channel.id);
        if (stored) {
            return stored;
        }
        const {data} = channel.total_msg_count
            ? await dispatch(callServer(client => client.getMyChannelMember(channel.id)))
            : {};
        return data ?? buildMembership(channel, getCurrentUserId(getState()));
    };

const create =
    (userIds: string[], call: (client: Client) => Promise<ChannelRecord>): AsyncAction<ChannelRecord> =>
    async dispatch => {
        dispatch({type: 'CREATE_CHANNEL_REQUEST'});
        const result = await dispatch(callServer(call, {onFailure: 'CREATE_CHANNEL_FAILURE'}));
        if (result.data) {
            const {id} = result.data;
            const member = await dispatch(getMembership(result.data));
            dispatch(
                batchActions([
                    {type: 'RECEIVED_CHANNEL', data: result.data},
                    {type: 'RECEIVED_MY_CHANNEL_MEMBER', data: member},
                    {type: 'CREATE_CHANNEL_SUCCESS'},
                    ...userIds.map((user_id): Action => ({type: 'RECEIVED_PROFILE_IN_CHANNEL', data: {id, user_id}})),
                ]),
            );
            dispatch(loadRolesIfNeeded(getRoleNames([member])));
        }
        return result;
    };

/** Creates a direct channel and shows it in the sidebar, without opening it. */
export const createDirectChannel =
    (userId: string, otherUserId: string): AsyncAction<ChannelRecord> =>
    async dispatch => {
        const userIds = [userId, otherUserId];
        const result = await dispatch(create(userIds, client => client.createDirectChannel(userIds)));
        if (result.data) {
            dispatch(toggleDMChannel(otherUserId, 'true', result.data.id));
        }
        return result;
    };

/** Creates a group channel and shows it in the sidebar, without opening it. `userIds` includes the signed-in user. */
export const createGroupChannel =
    (userIds: string[]): AsyncAction<ChannelRecord> =>
    async dispatch => {
        const result = await dispatch(create(userIds, client => client.createGroupChannel(userIds)));
        if (result.data) {
            dispatch(markGroupChannelOpen(result.data.id));
            dispatch(addChannelToInitialCategory(result.data, true));
        }
        return result;
    };

/** Opens the channel that `getChannel` finds or creates, and updates the profiles and statuses of the other users. */
const open =
    (
        otherUserIds: string[],
        getChannel: AsyncAction<ChannelRecord>,
        switchToChannel: boolean,
        isWanted?: () => boolean,
    ): AsyncAction<ChannelRecord> =>
    async dispatch => {
        dispatch(getProfilesByIds(otherUserIds));
        dispatch(getStatusesByIds(otherUserIds));
        const isLatest = switchToChannel ? dispatch(startNavigation(isWanted)) : () => false;
        const result = await dispatch(getChannel);
        if (result.data && isLatest()) {
            dispatch(handleSelectChannel(result.data.id));
        }
        return result;
    };

/**
 * Opens the direct channel with a user, and creates it if necessary. If `switchToChannel` is false, or `isWanted` returns
 * false after the request, the channel is only shown in the sidebar.
 */
export const makeDirectChannel = (
    otherUserId: string,
    switchToChannel = true,
    isWanted?: () => boolean,
): AsyncAction<ChannelRecord> =>
    open(
        [otherUserId],
        async (dispatch, getState) => {
            const userId = getCurrentUserId(getState());
            const channel = getChannelByName(getState(), getDirectChannelName(userId, otherUserId));
            if (!channel || !getMyChannelMember(getState(), channel.id)) {
                return dispatch(createDirectChannel(userId, otherUserId));
            }
            dispatch(toggleDMChannel(otherUserId, 'true', channel.id));
            return {data: channel};
        },
        switchToChannel,
        isWanted,
    );

/** Opens the group channel with other users, and creates it if necessary. */
export const makeGroupChannel = (userIds: string[], isWanted?: () => boolean): AsyncAction<ChannelRecord> =>
    open(
        userIds,
        (dispatch, getState) => dispatch(createGroupChannel([getCurrentUserId(getState()), ...userIds])),
        true,
        isWanted,
    );
