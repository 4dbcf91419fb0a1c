import type {ChannelRecord} from '@/model/channels/types';
import {Posts} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {aboutChannel} from './post_events';

type Whispered = Pick<PostRecord, 'message'> & Partial<PostRecord>;

/** Shows a post to one user alone, as the user's own unless another author is given. The server forgets it at once. */
export function whisper(chat: Chat, to: UserRow, channel: ChannelRecord, whispered: Whispered): void {
    const {create_at = chat.now()} = whispered;
    const post: PostRecord = {
        id: chat.newId(),
        channel_id: channel.id,
        root_id: '',
        user_id: to.id,
        create_at,
        update_at: create_at,
        edit_at: 0,
        delete_at: 0,
        type: Posts.POST_TYPES.EPHEMERAL,
        props: {},
        ...whispered,
    };
    chat.hub.publish('ephemeral_message', {post: JSON.stringify(post), ...aboutChannel(channel)}, {user_id: to.id});
}
