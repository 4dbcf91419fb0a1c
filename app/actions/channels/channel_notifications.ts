/*
 * Sends a change of the user's notification settings for one channel to the server and, once it is
 * accepted, merges it into the membership in the store.
 */
import {runInQueue} from '@/actions/run_in_queue';
import {type AsyncAction, callServer} from '@/actions/server_call';
import {compareNotifyProps} from '@/model/channels/channels';
import type {ChannelNotifyProps} from '@/model/channels/types';
import {getMyChannelMember} from '@/store/selectors/channels/channels';

/** Changes the user's notification settings for a channel. */
export const updateChannelNotifyProps =
    (userId: string, channelId: string, props: ChannelNotifyProps): AsyncAction =>
    async (dispatch, getState) => {
        const patch = {user_id: userId, channel_id: channelId, ...props};
        // The key holds the channel's id, so changes for one channel are sent in turn.
        const {error} = await dispatch(
            runInQueue(
                `notification settings of ${channelId}`,
                callServer(client => client.updateChannelNotifyProps(patch)),
            ),
        );
        if (error) {
            return {error};
        }
        // Looked up after the answer; without a stored membership there is nothing to update, and
        // the result is still a success.
        const stored = getMyChannelMember(getState(), channelId)?.notify_props;
        const notifyProps = {...stored, ...props};
        if (stored && !compareNotifyProps(notifyProps, stored)) {
            dispatch({type: 'RECEIVED_CHANNEL_PROPS', data: {channel_id: channelId, notifyProps}});
        }
        return {data: true};
    };
