import type {CustomEmojiRecord} from '@/model/emojis/types';
import type {FileInfoRecord} from '@/model/files/types';
import type {UserRecord} from '@/model/users/types';

/** All times are in milliseconds since the epoch. 0 means unset. */
export interface PostRecord {
    id: string;
    channel_id: string;
    /** Empty if the post is not a reply. */
    root_id: string;
    user_id: string;
    create_at: number;
    /** The store keeps the copy with the latest time. */
    update_at: number;
    edit_at: number;
    delete_at: number;
    /** Empty for a message of a user, "system_…" for a system message. */
    type: string;
    message: string;
    props: PostProps;
    file_ids?: string[];
    /** The temporary id from the device that sent the post. */
    pending_post_id?: string;
    is_pinned?: boolean;
    has_reactions?: boolean;
    hashtags?: string;
    original_id?: string;
    reply_count?: number;
    last_reply_at?: number;
    participants?: Participant[] | null;
    is_following?: boolean | null;
    metadata?: PostMetadata;
    /** Set on an item of the post list that combines several user-activity posts. */
    user_activity_posts?: PostRecord[];
    system_post_ids?: string[];
    /** "DELETED" if the post was deleted after it was stored. */
    state?: string;
    failed?: boolean;
    /** Set on a failed post when the app has told the user about it after a restart. */
    isReported?: boolean;
}

/** Some fields of a post that is deleted, or whose other fields are not loaded yet. */
export type PostFragment = Partial<PostRecord> & {id?: undefined; update_at: number};

/** An entry of the table of posts. `findPost` returns only posts. */
export type StoredPost = PostRecord | PostFragment;

export type PostProps = Record<string, unknown>;

/** A participant of a thread: a profile from the server, or only an id that the store has added. */
export type Participant = Partial<UserRecord> & {id: string};

export interface PostMetadata {
    embeds?: PostEmbedRecord[];
    /** URL to the size of the image. */
    images?: Record<string, PostImage | null>;
    emojis?: CustomEmojiRecord[];
    files?: FileInfoRecord[];
    reactions?: ReactionRecord[];
}

export interface PostImage {
    width: number;
    height: number;
    format?: string;
    frame_count?: number;
}

export interface PostEmbedRecord {
    type: string;
    url?: string;
    data?: LinkMetadata;
}

/** The metadata of a linked page, stored as received. */
export type LinkMetadata = Record<string, unknown>;

export interface ReactionRecord {
    user_id: string;
    post_id: string;
    emoji_name: string;
    create_at?: number;
}

/** Consecutive posts of a channel, without a gap. */
export interface PostBlock {
    /** Newest first. */
    order: string[];
    /** The block has the newest post of the channel. */
    recent: boolean;
    /** The block has the first post of the channel. */
    oldest?: boolean;
}

/** A page of posts; `order` is newest first. */
export interface PostListResponse {
    order: string[];
    posts: Record<string, PostRecord>;
    next_post_id?: string;
    /** The id of the post before the page. Empty if the page has the first post of the channel. */
    prev_post_id?: string;
}

export interface PostSearchResponse extends PostListResponse {
    /** Post id to the words that the search has found in it. */
    matches?: Record<string, string[]> | null;
}

/** Whether a message was written in a channel or in a thread. */
export type MessageType = 'post' | 'comment';

/** Messages that the user has sent, the oldest first. */
export interface MessagesHistory {
    messages?: string[];
    /** The position in the history for each composer. The number of messages while the user writes a new one. */
    index?: Record<MessageType, number>;
}
