import type {Participant, PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import type {ThreadMembership} from '../../db';
import {toPublicRecord} from '../users/users';

/** Returns a thread's replies, oldest first, without deleted ones. */
export const getReplies = ({db}: Chat, rootId: string): PostRecord[] =>
    (db.replies.get(rootId) ?? []).filter(reply => !reply.delete_at);

export type ThreadSummary = ReturnType<typeof summarizeThread>;

/** Sums up a thread. The participants are in the order of their first replies, as complete users if `extended`. */
export function summarizeThread(chat: Chat, replies: readonly PostRecord[], extended: boolean) {
    const ids = [...new Set(replies.map(reply => reply.user_id))];
    const participants = ids.map((id): Participant => {
        const user = extended ? chat.db.users.get(id) : undefined;
        return user ? toPublicRecord(chat, user) : {id};
    });
    return {reply_count: replies.length, last_reply_at: replies.at(-1)?.create_at ?? 0, participants};
}

export const getThreadMembership = ({db}: Chat, userId: string, rootId: string): ThreadMembership | undefined =>
    db.threads.get(rootId)?.get(userId);
