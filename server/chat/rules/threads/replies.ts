import type {Participant, PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import type {ThreadMembership} from '../../db';
import {asSeenByOthers} from '../users/users';

/** A thread's replies that were not deleted, oldest first. */
export const liveReplies = ({db}: Chat, rootId: string): PostRecord[] =>
    (db.replies.get(rootId) ?? []).filter(reply => !reply.delete_at);

/** What became of a thread. Its participants are in the order of their first replies, as whole users when `extended`. */
export function summarize(chat: Chat, replies: readonly PostRecord[], extended: boolean) {
    const ids = [...new Set(replies.map(reply => reply.user_id))];
    const participants = ids.map((id): Participant => {
        const user = extended ? chat.db.users.get(id) : undefined;
        return user ? asSeenByOthers(chat, user) : {id};
    });
    return {reply_count: replies.length, last_reply_at: replies.at(-1)?.create_at ?? 0, participants};
}

export const threadMembership = ({db}: Chat, userId: string, rootId: string): ThreadMembership | undefined =>
    db.threads.get(rootId)?.get(userId);
