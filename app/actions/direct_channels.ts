/*
 * Finds or creates a direct or group channel, records it in the store with the user's membership,
 * and can make it the current channel. The two make functions hand `open` a way to reach the
 * channel; a creation then runs through `create`, which gets the membership from `getMembership`
 * before it stores anything. Each stage passes on the same result, and the stages that show or
 * select the channel act only if it has data.
 */
import type {Client} from '@/client/client';
import {type Action, batchActions} from '@/store/actions';
import {Preferences} from '@/store/constants/preferences';
import {getChannelByName, getMyChannelMember} from '@/store/selectors/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import type {ChannelMemberRecord, ChannelRecord} from '@/store/types/channels';
import {getDirectChannelName} from '@/utils/channels';
import {roleNamesOf} from '@/utils/roles';
import {addChannelToInitialCategory} from './categories';
import {firstMembership} from './channel_records';
import {handleSelectChannel} from './channel_switching';
import {type AsyncAction, serverCall} from './frame';
import {buildShowPreferences, savePreferences} from './preferences';
import {loadRolesIfNeeded} from './roles';
import {setOut} from './set_out';
import {getStatusesByIds} from './statuses';
import {toggleDMChannel} from './team_channels';
import {getProfilesByIds} from './users';

/** The server gives back a conversation that was there before, of which the user may have read something. */
const getMembership =
    (channel: ChannelRecord): Thunk<Promise<ChannelMemberRecord>> =>
    async (dispatch, getState) => {
        // A membership in the store is used as it is, without a request.
        const stored = getMyChannelMember(getState(), channel.id);
        if (stored) {
            return stored;
        }
        // With a `total_msg_count` of 0 nothing can have been read, so no request is sent and
        // `data` stays undefined.
        const {data} = channel.total_msg_count
            ? await dispatch(serverCall(client => client.getMyChannelMember(channel.id)))
            : {};
        // A failed request ends here too, so `create` has a membership to store in either case.
        return data ?? firstMembership(channel, getCurrentUserId(getState()));
    };

const create =
    (userIds: string[], call: (client: Client) => Promise<ChannelRecord>): AsyncAction<ChannelRecord> =>
    async dispatch => {
        dispatch({type: 'CREATE_CHANNEL_REQUEST'});
        const result = await dispatch(serverCall(call, {onFailure: 'CREATE_CHANNEL_FAILURE'}));
        if (result.data) {
            const {id} = result.data;
            // Awaited before the batch, so that channel and membership reach the store together.
            // `makeDirectChannel` takes a channel without a membership as one still to be created.
            const member = await dispatch(getMembership(result.data));
            dispatch(
                batchActions([
                    {type: 'RECEIVED_CHANNEL', data: result.data},
                    {type: 'RECEIVED_MY_CHANNEL_MEMBER', data: member},
                    {type: 'CREATE_CHANNEL_SUCCESS'},
                    ...userIds.map((user_id): Action => ({type: 'RECEIVED_PROFILE_IN_CHANNEL', data: {id, user_id}})),
                ]),
            );
            dispatch(loadRolesIfNeeded(roleNamesOf([member])));
        }
        return result;
    };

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

/**
 * A group is marked under its own channel id, whereas a direct channel is marked under the other
 * user's id.
 */
export const markGroupChannelOpen =
    (channelId: string): AsyncAction =>
    (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        const category = Preferences.CATEGORY_GROUP_CHANNEL_SHOW;
        return dispatch(savePreferences(userId, buildShowPreferences(category, userId, channelId, 'true', channelId)));
    };

/**
 * `userIds` must already include the current user, because `create` records exactly these ids as
 * the channel's profiles.
 */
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

/** Opens a conversation, and shows who is in it as they are now. */
const open =
    (userIds: string[], reach: AsyncAction<ChannelRecord>, switchToChannel = true): AsyncAction<ChannelRecord> =>
    async dispatch => {
        dispatch(getProfilesByIds(userIds));
        dispatch(getStatusesByIds(userIds));
        // Obtained before the request and asked after it, so that a slow answer can find that it
        // is no longer awaited. Without a switch the answer is a constant false.
        const isAwaited = switchToChannel ? dispatch(setOut()) : () => false;
        const result = await dispatch(reach);
        if (result.data && isAwaited()) {
            dispatch(handleSelectChannel(result.data.id));
        }
        return result;
    };

/**
 * Leaving out `switchToChannel` passes undefined, for which the default of `open` applies: the
 * channel is opened.
 */
export const makeDirectChannel = (otherUserId: string, switchToChannel?: boolean): AsyncAction<ChannelRecord> =>
    open(
        [otherUserId],
        async (dispatch, getState) => {
            const userId = getCurrentUserId(getState());
            const channel = getChannelByName(getState(), getDirectChannelName(userId, otherUserId));
            // Both records are needed to skip the server. If either is missing, the creation
            // request also brings back a conversation that exists already.
            if (!channel || !getMyChannelMember(getState(), channel.id)) {
                return dispatch(createDirectChannel(userId, otherUserId));
            }
            dispatch(toggleDMChannel(otherUserId, 'true', channel.id));
            return {data: channel};
        },
        switchToChannel,
    );

/**
 * The store is not searched for a group, so each call sends the creation request. If ada passes
 * [ben, gil], the channel is requested for [ada, ben, gil], but profiles and statuses are
 * refreshed for ben and gil only.
 */
export const makeGroupChannel = (userIds: string[]): AsyncAction<ChannelRecord> =>
    open(userIds, (dispatch, getState) => dispatch(createGroupChannel([getCurrentUserId(getState()), ...userIds])));
