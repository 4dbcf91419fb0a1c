import {startLoad} from '@/actions/loads';
import {ignoreNotFound} from '@/actions/optimistic_update';
import {type ActionResult, type AsyncAction, callServer} from '@/actions/server_call';
import {analytics} from '@/analytics';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {batchActions} from '@/store/actions';
import type {Thunk} from '@/store/store';
import {channelStats} from './channel_stats';

/** With `postRootId`, the system message about the new member is posted in that thread. */
export const addChannelMember =
    (channelId: string, userId: string, postRootId = ''): AsyncAction<ChannelMemberRecord> =>
    async dispatch => {
        const result = await dispatch(callServer(client => client.addToChannel(userId, channelId, postRootId)));
        if (result.data) {
            analytics.trackAction('action_channels_add_member', {channel_id: channelId});
            dispatch(
                batchActions(
                    [
                        {type: 'RECEIVED_PROFILE_IN_CHANNEL', data: {id: channelId, user_id: userId}},
                        {type: 'RECEIVED_CHANNEL_MEMBER', data: result.data},
                        {type: 'ADD_CHANNEL_MEMBER_SUCCESS', id: channelId},
                    ],
                    'ADD_CHANNEL_MEMBER.BATCH',
                ),
            );
        }
        return result;
    };

/** Also succeeds if the user has left already. */
export const removeChannelMember =
    (channelId: string, userId: string): AsyncAction =>
    async dispatch => {
        const {error} = await dispatch(
            callServer(client => ignoreNotFound(client.removeFromChannel(userId, channelId))),
        );
        if (error) {
            return {error};
        }
        analytics.trackAction('action_channels_remove_member', {channel_id: channelId});
        dispatch(
            batchActions(
                [
                    {type: 'RECEIVED_PROFILE_NOT_IN_CHANNEL', data: {id: channelId, user_id: userId}},
                    {type: 'REMOVE_CHANNEL_MEMBER_SUCCESS', id: channelId},
                ],
                'REMOVE_CHANNEL_MEMBER.BATCH',
            ),
        );
        return {data: true};
    };

const changeMembers =
    <T>(change: (channelId: string, userId: string) => AsyncAction<T>) =>
    (channelId: string, userIds: readonly string[]): Thunk<Promise<Array<ActionResult<T>>>> =>
    async dispatch => {
        const results = await Promise.all(userIds.map(userId => dispatch(change(channelId, userId))));
        // A change is counted twice if the server's event about it arrives before the answer.
        dispatch(startLoad(channelStats(channelId)));
        return results;
    };

/** Adds several users at once. Resolves to their results, in the order of the ids. */
export const handleAddChannelMembers = changeMembers<ChannelMemberRecord>(addChannelMember);

/** Removes several users at once. Resolves to their results, in the order of the ids. */
export const handleRemoveChannelMembers = changeMembers(removeChannelMember);

/** Returns the membership of a user who has just created the channel, as the server will send it. */
export const buildMembership = (
    {id, create_at}: ChannelRecord,
    user_id: string,
    roles: string = General.CHANNEL_USER_ROLE,
): ChannelMemberRecord => ({
    channel_id: id,
    user_id,
    roles,
    last_viewed_at: 0,
    msg_count: 0,
    msg_count_root: 0,
    mention_count: 0,
    mention_count_root: 0,
    notify_props: {desktop: 'default', mark_unread: 'all'},
    last_update_at: create_at,
});
