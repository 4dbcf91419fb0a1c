import type {Participant, PostRecord} from '@/model/posts/types';

export interface UserThreadRecord {
    /** The root post's id. */
    id: string;
    reply_count: number;
    last_reply_at: number;
    last_viewed_at: number;
    participants: Participant[] | null;
    post: PostRecord;
    is_following?: boolean;
    unread_replies: number;
    unread_mentions: number;
}

/** A thread in the store. If only events about it have arrived, it has the fields from those events and no `id`. */
export type StoredThread = Partial<UserThreadRecord>;

export interface ThreadCountsRecord {
    total: number;
    total_unread_threads: number;
    total_unread_mentions: number;
}

export interface UserThreadList extends ThreadCountsRecord {
    threads: UserThreadRecord[];
}
