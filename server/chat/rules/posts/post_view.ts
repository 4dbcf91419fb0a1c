import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import {getReplies, getThreadMembership, summarizeThread, type ThreadSummary} from '../threads/replies';
import {getPostMetadata} from './post_metadata';

export interface PostViewOptions {
    /** The user for whom root posts get `is_following`. Undefined for events, which go to many users. */
    viewerId?: string;
    /** Whether the participants of threads are complete users, not just ids. */
    extended?: boolean;
    /** The summaries of threads by the ids of their root posts. With the same map for a list, each is made only once. */
    summaries?: Map<string, ThreadSummary>;
}

/** Returns a post as it is sent to clients, with its metadata and the summary of its thread: for replies, only their number. */
export function presentPost(
    chat: Chat,
    post: PostRecord,
    {viewerId, extended = false, summaries = new Map()}: PostViewOptions = {},
): PostRecord {
    const rootId = post.root_id || post.id;
    const thread = summaries.get(rootId) ?? summarizeThread(chat, getReplies(chat, rootId), extended);
    summaries.set(rootId, thread);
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
