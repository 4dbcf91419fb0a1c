import type {ChannelRecord} from '@/model/channels/types';
import {Posts} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {getChannelFields} from './post_events';

type EphemeralDraft = Pick<PostRecord, 'message'> & Partial<PostRecord>;

/** Sends a post that only one user sees, and that is not stored. Its author is the same user by default. */
export function sendEphemeralPost(chat: Chat, to: UserRow, channel: ChannelRecord, draft: EphemeralDraft): void {
    const {create_at = chat.now()} = draft;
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
        ...draft,
    };
    chat.hub.publish('ephemeral_message', {post: JSON.stringify(post), ...getChannelFields(channel)}, {user_id: to.id});
}
