import {runInQueue} from '@/actions/run_in_queue';
import {type AsyncAction, callServer} from '@/actions/server_call';
import {compareNotifyProps} from '@/model/channels/channels';
import type {ChannelNotifyProps} from '@/model/channels/types';
import {type Action, batchActions} from '@/store/actions';
import {getMyChannelWithMember} from '@/store/selectors/channels/channel_lists';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {receivedMyChannel} from './update_unread_counts';

/** Changes the user's notification settings for a channel. */
export const updateChannelNotifyProps =
    (userId: string, channelId: string, props: ChannelNotifyProps): AsyncAction =>
    async (dispatch, getState) => {
        const patch = {user_id: userId, channel_id: channelId, ...props};
        const {error} = await dispatch(
            runInQueue(
                `notification settings of ${channelId}`,
                callServer(client => client.updateChannelNotifyProps(patch)),
            ),
        );
        if (error) {
            return {error};
        }
        const stored = getMyChannelMember(getState(), channelId)?.notify_props;
        const notifyProps = {...stored, ...props};
        if (stored && !compareNotifyProps(notifyProps, stored)) {
            const actions: Action[] = [{type: 'RECEIVED_CHANNEL_PROPS', data: {channel_id: channelId, notifyProps}}];
            const mine = getMyChannelWithMember(getState(), channelId);
            if (mine) {
                // Muting changes the unread counts of the team.
                const member = {...mine.member, notify_props: notifyProps};
                actions.unshift(...receivedMyChannel(getState(), {...mine, member}));
            }
            dispatch(batchActions(actions));
        }
        return {data: true};
    };
