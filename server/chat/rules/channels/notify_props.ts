import type {ChannelMemberRecord, ChannelNotifyProps} from '@/model/channels/types';
import type {Chat} from '../../chat';

/** Changes the given notification settings of a member, keeps the others, and sends an event to the user's devices. */
export function setNotifyProps(chat: Chat, member: ChannelMemberRecord, props: ChannelNotifyProps): void {
    member.notify_props = {...member.notify_props, ...props};
    member.last_update_at = chat.now();
    chat.hub.publish('channel_member_updated', {channelMember: JSON.stringify(member)}, {user_id: member.user_id});
}
