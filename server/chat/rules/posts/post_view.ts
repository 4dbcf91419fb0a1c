import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import {liveReplies, summarize, threadMembership} from '../threads/replies';
import {metadataOf} from './post_metadata';

export interface PostView {
    /** Whose following of threads is told; events go to many and leave it out. */
    viewerId?: string;
    /** The participants of threads as whole users. */
    extended?: boolean;
}

/** A post as it leaves the server: the stored record with all that is worked out from what belongs to it. */
export function presentPost(chat: Chat, post: PostRecord, {viewerId, extended = false}: PostView = {}): PostRecord {
    const thread = summarize(chat, liveReplies(chat, post.root_id || post.id), extended);
    const metadata = metadataOf(chat, post);
    return {
        ...post,
        ...(post.root_id ? {reply_count: thread.reply_count} : thread),
        ...(viewerId && !post.root_id && {is_following: threadMembership(chat, viewerId, post.id)?.following ?? false}),
        has_reactions: metadata.reactions.length > 0,
        metadata,
    };
}
