import {isPostEphemeral, isPostPendingOrFailed} from '@/model/posts/posts';
import type {Participant, PostRecord, StoredPost} from '@/model/posts/types';

/** The fields that a root post and the record of a followed thread share. */
interface ThreadSummary {
    participants?: Participant[] | null;
    reply_count?: number;
    last_reply_at?: number;
}

/**
 * Returns the new values of the thread's fields after a reply, which carries the thread's new `reply_count`. A deleted
 * reply changes only the count. Nothing changes if the reply is pending, failed or ephemeral, or if `root`, the root
 * post, is newer and includes it already.
 */
export function getReplyChanges(thread: ThreadSummary, reply: PostRecord, root?: StoredPost): ThreadSummary {
    const isIncluded = root !== undefined && root.update_at > reply.update_at;
    if (isIncluded || isPostPendingOrFailed(reply) || isPostEphemeral(reply)) {
        return {};
    }
    const {participants, last_reply_at = 0} = thread;
    const {create_at, reply_count, user_id} = reply;
    // A reply that arrives late has an outdated count.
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
