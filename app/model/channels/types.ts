import type {UserRecord} from '@/model/users/types';

/** "O" public, "P" private, "D" direct, "G" group. */
export type ChannelType = 'O' | 'P' | 'D' | 'G';

export interface ChannelRecord {
    id: string;
    /** Empty for direct and group channels. */
    team_id: string;
    type: ChannelType;
    /** The name used in URLs. For a direct channel, both user ids joined by "__", the smaller one first. */
    name: string;
    display_name: string;
    header: string;
    purpose: string;
    creator_id: string;
    create_at: number;
    update_at: number;
    /** The time of archiving; 0 for a live channel. */
    delete_at: number;
    extra_update_at?: number;
    last_post_at: number;
    last_root_post_at?: number;
    total_msg_count: number;
    /** Counts root posts only. Used while reply threads are collapsed. */
    total_msg_count_root: number;
    /** The permission scheme, if the channel has one of its own. */
    scheme_id?: string | null;
    /** Whether only members of the linked groups can join. */
    group_constrained?: boolean | null;
    /** Whether users of other servers take part. */
    shared?: boolean | null;
    /**
     * Marks entries of the sidebar: for a direct channel that the store lacks, or a channel that the user hasn't
     * joined.
     */
    fake?: boolean;
}

/** A channel with the fields that selectors add for the screens. */
export interface ChannelView extends ChannelRecord {
    teammate_id?: string;
    status?: string;
    isCurrent?: boolean;
    profiles?: UserRecord[];
}

export interface ChannelNotifyProps {
    desktop?: string;
    push?: string;
    email?: string;
    /** "mention" on a muted channel. */
    mark_unread?: string;
    ignore_channel_mentions?: string;
    desktop_threads?: string;
    push_threads?: string;
}

export interface ChannelMemberRecord {
    channel_id: string;
    user_id: string;
    /** Names separated by single spaces. */
    roles: string;
    last_viewed_at: number;
    /** The number of posts that the user has read. The unread count is the channel's total minus this number. */
    msg_count: number;
    msg_count_root: number;
    mention_count: number;
    mention_count_root: number;
    notify_props: ChannelNotifyProps;
    last_update_at?: number;
    /** Whether the permission scheme gives the member the rights of users, or of channel administrators. */
    scheme_user?: boolean;
    scheme_admin?: boolean;
}

export interface ChannelStatsRecord {
    channel_id: string;
    member_count: number;
    guest_count: number;
    pinnedpost_count: number;
}

/** The user's counts in a channel after a post was marked as unread. `msg_count` counts the posts before it. */
export interface ChannelUnreadRecord {
    team_id: string;
    channel_id: string;
    msg_count: number;
    mention_count: number;
    msg_count_root: number;
    mention_count_root: number;
    last_viewed_at: number;
}

export type CategoryType = 'favorites' | 'public' | 'private' | 'direct_messages' | 'custom' | 'channels';
export type CategorySorting = '' | 'alpha' | 'recent' | 'manual';

export interface ChannelCategoryRecord {
    id: string;
    team_id: string;
    user_id?: string;
    type: CategoryType;
    display_name: string;
    sorting: CategorySorting;
    channel_ids: string[];
    muted?: boolean;
    /** Stored on this device only. */
    collapsed?: boolean;
}

export interface OrderedChannelCategories {
    categories: ChannelCategoryRecord[];
    order: string[];
}

/** The groups that are linked to a team or channel. `ids` may hold only some of them. */
export interface GroupAssociation {
    ids: string[];
    totalCount: number;
}

export interface GroupMemberCountRecord {
    group_id: string;
    channel_member_count: number;
    channel_member_timezones_count: number;
}

/** The open channel, if it was unread before. It stays in the list of unread channels while the user reads it. */
export interface KeptUnreadChannel {
    id: string;
    hadMentions: boolean;
}

/** A post in the message counts of its channel. */
export interface CountedPost {
    id: string;
    /** When the server received it. */
    time: number;
    isRoot: boolean;
    mentionsUser: boolean;
    /** Whether the user wrote it, and not in a collapsed thread. It counts as read when it arrives. */
    isOwn?: boolean;
}

/** The posts that the message counts of a channel include. */
export interface CountedPosts {
    /** The server's counts include every post up to this time. */
    until: number;
    /** The last posts that arrived one by one. Those after `until` are counted on this device. */
    recent: CountedPost[];
}
