import type {ChannelRecord} from '@/model/channels/types';
import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import {presentPost} from './post_view';

/** The fields about the channel in the event of a new post. Clients may not know the channel yet. */
export const getChannelFields = ({type, name, team_id}: ChannelRecord) => ({
    channel_type: type,
    channel_name: name,
    team_id,
});

/** Sends a new post to the members of its channel. `pendingId` is its temporary id on the author's device. */
export function publishNewPost(chat: Chat, channel: ChannelRecord, post: PostRecord, pendingId: string): void {
    const text = JSON.stringify({...presentPost(chat, post), pending_post_id: pendingId});
    const mentions = [...(chat.db.mentions.get(post.id) ?? [])];
    const data = {
        post: text,
        ...getChannelFields(channel),
        ...(mentions.length > 0 && {mentions: JSON.stringify(mentions)}),
    };
    chat.hub.publish('posted', data, {channel_id: channel.id});
}

/** Sends a changed or deleted post to the members of its channel. */
export function publishPost(chat: Chat, event: 'post_edited' | 'post_deleted', post: PostRecord): void {
    chat.hub.publish(event, {post: JSON.stringify(presentPost(chat, post))}, {channel_id: post.channel_id});
}
