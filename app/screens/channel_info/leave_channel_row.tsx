/*
 * Renders one row that either closes a direct or group conversation at once or leaves a channel
 * after a question. The type of the channel picks the branch, and both branches call close when
 * their action is done.
 */
import {leaveChannel} from '@/actions/channels/leave_channel';
import {closeDMChannel, closeGMChannel} from '@/actions/direct_messages/close_direct_message';
import {tell} from '@/alerts/alerts';
import {isDirectChannel, isGroupChannel} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {useDispatch} from '@/store/react';
import {ChannelInfoActionRow} from './channel_info_action_row';
import {useChannelConfirmation} from './use_channel_confirmation';

interface Props {
    channel: ChannelRecord;
    close: () => void;
}

/**
 * A row that leaves a channel after a confirmation, or removes a direct or group channel from the sidebar without one.
 */
export function LeaveChannelRow({channel, close}: Props) {
    const dispatch = useDispatch();
    // Called before the branch below, although conversations don't use it: a hook after an early
    // return would change the order of hooks if the channel type changed.
    const confirm = useChannelConfirmation(channel);

    if (isDirectChannel(channel) || isGroupChannel(channel)) {
        const isDirect = isDirectChannel(channel);
        const closeConversation = async () => {
            // Both actions take the channel, so the type only picks which one is called. The wait
            // makes the screen close after the action.
            await dispatch((isDirect ? closeDMChannel : closeGMChannel)(channel));
            close();
        };
        return (
            <ChannelInfoActionRow
                id="leave"
                icon="close"
                tone="danger"
                label={isDirect ? 'mobile.channel_list.closeDM' : 'mobile.channel_list.closeGM'}
                action={closeConversation}
            />
        );
    }
    const leave = async () => {
        if (
            await confirm('mobile.channel_info.alertTitleLeaveChannel', 'mobile.channel_info.alertMessageLeaveChannel')
        ) {
            const {error} = await dispatch(leaveChannel(channel, true));
            // An error is shown but doesn't stop the handler, so the screen closes in this case
            // too. Declining the question leaves it open.
            if (error) {
                tell({text: 'mobile.failed_network_action.title', error});
            }
            close();
        }
    };
    return <ChannelInfoActionRow id="leave" icon="exit-to-app" tone="danger" label="navbar.leave" action={leave} />;
}
