import type {ChannelRecord} from '@/model/channels/types';
import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {whisper} from './whisper';

/**
 * Tells an author, and nobody else, that some of the mentioned users are not in the channel. A channel whose members
 * come from groups can take in only who belongs to one.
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
    const canJoin = ({id}: UserRow) =>
        !channel.group_constrained || groups.some(group => db.groupMembers.get(group)?.has(id));
    const joinable = mentioned.filter(canJoin);
    const names = mentioned.map(({username}) => `@${username}`).join(', ');
    whisper(chat, author, channel, {
        root_id: post.root_id,
        create_at: post.create_at + 1,
        message: `${names} did not get notified by this mention because they are not in the channel.`,
        props: {
            add_channel_member: {
                post_id: post.id,
                not_in_channel_user_ids: joinable.map(({id}) => id),
                not_in_channel_usernames: joinable.map(({username}) => username),
                not_in_groups_usernames: mentioned.filter(user => !canJoin(user)).map(({username}) => username),
            },
        },
    });
}
