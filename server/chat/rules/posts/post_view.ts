import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import {getReplies, getThreadMembership, summarizeThread} from '../threads/replies';
import {getPostMetadata} from './post_metadata';

export interface PostViewOptions {
    /** The user for whom root posts get `is_following`. Undefined for events, which go to many users. */
    viewerId?: string;
    /** Whether the participants of threads are complete users, not just ids. */
    extended?: boolean;
}

/** Returns a post as it is sent to clients, with its metadata and the summary of its thread: for replies, only their number. */
export function presentPost(
    chat: Chat,
    post: PostRecord,
    {viewerId, extended = false}: PostViewOptions = {},
): PostRecord {
    const thread = summarizeThread(chat, getReplies(chat, post.root_id || post.id), extended);
    const metadata = getPostMetadata(chat, post);
    return {
        ...post,
        ...(post.root_id ? {reply_count: thread.reply_count} : thread),
        ...(viewerId &&
            !post.root_id && {is_following: getThreadMembership(chat, viewerId, post.id)?.following ?? false}),
        has_reactions: metadata.reactions.length > 0,
        metadata,
    };
}
