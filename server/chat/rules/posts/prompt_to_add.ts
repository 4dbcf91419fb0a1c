import type {ChannelRecord} from '@/model/channels/types';
import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {sendEphemeralPost} from './ephemeral_post';

/**
 * Shows the author an ephemeral post about mentioned users who are not in the channel. Clients offer to add them. If the
 * channel is limited to groups, they can add only members of these groups.
 */
export function promptToAdd(
    chat: Chat,
    author: UserRow,
    channel: ChannelRecord,
    post: PostRecord,
    mentioned: readonly UserRow[],
): void {
    const {db} = chat;
    const groups = db.groupChannels.filter(link => link.channel_id === channel.id).map(link => link.group_id);
    const canBeAdded = ({id}: UserRow) =>
        !channel.group_constrained || groups.some(group => db.groupMembers.get(group)?.has(id));
    const addable = mentioned.filter(canBeAdded);
    const names = mentioned.map(({username}) => `@${username}`).join(', ');
    sendEphemeralPost(chat, author, channel, {
        root_id: post.root_id,
        create_at: post.create_at + 1,
        message: `${names} did not get notified by this mention because they are not in the channel.`,
        props: {
            add_channel_member: {
                post_id: post.id,
                not_in_channel_user_ids: addable.map(({id}) => id),
                not_in_channel_usernames: addable.map(({username}) => username),
                not_in_groups_usernames: mentioned.filter(user => !canBeAdded(user)).map(({username}) => username),
            },
        },
    });
}
