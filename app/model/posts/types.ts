import type {CustomEmojiRecord} from '@/model/emojis/types';
import type {FileInfoRecord} from '@/model/files/types';
import type {UserRecord} from '@/model/users/types';

/** Times are milliseconds since the epoch everywhere in the store; 0 means unset. */
export interface PostRecord {
    id: string;
    channel_id: string;
    /** Empty on a post that is no reply. */
    root_id: string;
    user_id: string;
    create_at: number;
    /** Decides which copy of a post the store keeps. */
    update_at: number;
    edit_at: number;
    delete_at: number;
    /** Empty on a user's own words; "system_…" and others tell what made the post. */
    type: string;
    message: string;
    props: PostProps;
    file_ids?: string[];
    /** The id that the sending device gave the post before the server had one. */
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
    /** Only on the combined entries that the post list makes of several user-activity posts. */
    user_activity_posts?: PostRecord[];
    system_post_ids?: string[];
    /** "DELETED" on a post that was deleted while the store held it. */
    state?: string;
    failed?: boolean;
    /** Set on a post that was written on this device. */
    ownPost?: boolean;
}

export type PostProps = Record<string, unknown>;

/** A thread's participant: a whole user from the server, or an id that the store added. */
export type Participant = Partial<UserRecord> & {id: string};

export interface PostMetadata {
    embeds?: PostEmbedRecord[];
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

/** What a linked page says of itself, kept as it comes. */
export type LinkMetadata = Record<string, unknown>;

export interface ReactionRecord {
    user_id: string;
    post_id: string;
    emoji_name: string;
    create_at?: number;
}

/** One unbroken run of a channel's posts. */
export interface PostBlock {
    /** Newest first. */
    order: string[];
    /** The run reaches the channel's newest post. */
    recent: boolean;
    /** The run reaches the channel's first post. */
    oldest?: boolean;
}

/** A page of posts; `order` is newest first. */
export interface PostListResponse {
    order: string[];
    posts: Record<string, PostRecord>;
    next_post_id?: string;
    /** Empty when the page reaches the channel's first post. */
    prev_post_id?: string;
}

export interface PostSearchResponse extends PostListResponse {
    matches?: Record<string, string[]> | null;
}
