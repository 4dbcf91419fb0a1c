import {isPostEphemeral, isPostPendingOrFailed} from '@/model/posts/posts';
import type {Participant, PostRecord} from '@/model/posts/types';

interface ThreadSummary {
    participants?: Participant[] | null;
    reply_count?: number;
    last_reply_at?: number;
}

/**
 * What a thread's root, or the record of the followed thread, learns from a reply. Each reply changes the root: one that
 * has changed since knows the reply, and what became of it.
 */
export function afterReply(thread: ThreadSummary, reply: PostRecord, root?: PostRecord): ThreadSummary {
    const isKnown = root !== undefined && root.update_at > reply.update_at;
    if (isKnown || isPostPendingOrFailed(reply) || isPostEphemeral(reply)) {
        return {};
    }
    const {participants, last_reply_at = 0} = thread;
    const {create_at, reply_count, user_id} = reply;
    // One that comes late tells of the thread as it was.
    const count = reply_count && create_at >= last_reply_at ? {reply_count} : {};
    if (reply.delete_at > 0) {
        return count;
    }
    return {
        ...count,
        ...(reply_count && {last_reply_at: Math.max(last_reply_at, create_at)}),
        participants: participants?.some(({id}) => id === user_id)
            ? participants
            : [...(participants ?? []), {id: user_id}],
    };
}
