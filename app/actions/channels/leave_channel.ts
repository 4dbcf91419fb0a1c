import {rescueFailedPosts} from '@/actions/drafts/save_draft';
import {ignoreNotFound, updateOptimistically} from '@/actions/optimistic_update';
import {type AsyncAction, callServer} from '@/actions/server_call';
import {analytics} from '@/analytics';
import type {ChannelRecord} from '@/model/channels/types';
import {batchActions} from '@/store/actions';
import {getJoinedChannelId} from '@/store/selectors/calls';
import {getMyChannelWithMember} from '@/store/selectors/channels/channel_lists';
import {getStoredChannel} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getCategoriesWhere, getCategory} from '@/store/selectors/sidebar/categories';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {insertWithoutDuplicates} from '@/utils/records';
import {queueMembershipChange} from './join_channel';
import {receivedChannelWithMember} from './load_channel';
import {recordLeaving} from './reconcile_channels';
import {replaceChannel} from './switch_channel';

/** Puts a channel back into its sidebar categories, at its position in `before`. */
const restoreInSidebar =
    (before: GlobalState, channelId: string): Thunk =>
    (dispatch, getState) => {
        const categories = getCategoriesWhere(before, ({channel_ids}) => channel_ids.includes(channelId));
        const data = categories.flatMap(({id, channel_ids}) => {
            const category = getCategory(getState(), id);
            const index = channel_ids.indexOf(channelId);
            return category
                ? {...category, channel_ids: insertWithoutDuplicates(category.channel_ids, channelId, index)}
                : [];
        });
        dispatch({type: 'RECEIVED_CATEGORIES', data});
    };

/** Removes the membership at once, and restores it if the server refuses. The posts are loaded again on demand. */
const removeMembership =
    (channelId: string): AsyncAction =>
    async (dispatch, getState) => {
        const state = getState();
        const userId = getCurrentUserId(state);
        const mine = getMyChannelWithMember(state, channelId);
        if (!mine) {
            return {error: new Error(`The user is not a member of the channel "${channelId}".`)};
        }
        analytics.trackAction('action_channels_leave', {channel_id: channelId});
        dispatch(rescueFailedPosts(channelId));
        dispatch(recordLeaving(channelId));
        return dispatch(
            updateOptimistically(
                {type: 'LEAVE_CHANNEL', data: {...mine.channel, user_id: userId}},
                callServer(client => ignoreNotFound(client.removeFromChannel(userId, channelId)), {report: false}),
                before => (undo, getState) => {
                    const channel = getStoredChannel(getState(), channelId) ?? mine.channel;
                    undo(batchActions(receivedChannelWithMember({...mine, channel})));
                    undo(restoreInSidebar(before, channelId));
                },
            ),
        );
    };

/**
 * Leaves a channel and its call, and restores the membership if that fails. Moves failed posts into the channel's draft
 * and tells the user. The default channel opens first if this one is open, or with `reset`.
 */
export const leaveChannel = ({id}: Pick<ChannelRecord, 'id'>, reset = false): AsyncAction =>
    queueMembershipChange(id, async (dispatch, getState) => {
        if (id === getJoinedChannelId(getState())) {
            // Otherwise the server removes the user from the call, and the app says so as if somebody else had done it.
            const {leaveCall} = await import('@/calls/join_and_leave_call');
            dispatch(leaveCall());
        }
        await dispatch(replaceChannel(id, reset));
        const leaving = dispatch(removeMembership(id));
        if (id === getCurrentChannelId(getState())) {
            // The user has left the default channel, so the team has a new one.
            await dispatch(replaceChannel(id));
        }
        return leaving;
    });
