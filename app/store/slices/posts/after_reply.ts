import type {Participant, PostRecord} from '../../types/posts';

interface ThreadSummary {
    participants?: Participant[] | null;
    reply_count?: number;
    last_reply_at?: number;
}

/** What a thread's root, or the record of the followed thread, learns from a reply. */
export function afterReply({participants, reply_count = 0, last_reply_at = 0}: ThreadSummary, reply: PostRecord) {
    const isLast = reply.create_at >= last_reply_at;
    const takesPart = participants?.some(({id}) => id === reply.user_id);
    return {
        participants: takesPart ? participants : [...(participants ?? []), {id: reply.user_id}],
        // A reply that comes late tells of the thread as it was.
        reply_count: (isLast && reply.reply_count) || reply_count,
        last_reply_at: isLast ? reply.create_at : last_reply_at,
    } satisfies ThreadSummary;
}
