import type {Participant, PostRecord} from '../../types/posts';

interface ThreadSummary {
    participants?: Participant[] | null;
    reply_count?: number;
}

/** What a thread's root, or the record of the followed thread, learns from a reply. */
export function withReply<T extends ThreadSummary>(thread: T, reply: PostRecord): T {
    const participants = thread.participants ?? [];
    const takesPart = participants.some(({id}) => id === reply.user_id);
    const replyCount = reply.reply_count || thread.reply_count;
    return takesPart && replyCount === thread.reply_count
        ? thread
        : {
              ...thread,
              participants: takesPart ? participants : [...participants, {id: reply.user_id}],
              reply_count: replyCount,
          };
}
