import type {ChannelCategoryRecord, ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import type {CustomEmojiRecord} from '@/model/emojis/types';
import type {FileInfoRecord} from '@/model/files/types';
import type {GroupChannelLink, GroupRecord, GroupTeamLink} from '@/model/groups';
import type {CommandRecord} from '@/model/integrations';
import type {LinkMetadata, PostImage, PostRecord, ReactionRecord} from '@/model/posts/types';
import type {RoleRecord} from '@/model/roles/roles';
import type {ClientConfig, DataRetentionPolicies, RemoteClusterRecord} from '@/model/server';
import type {PreferenceRecord} from '@/model/settings/preferences';
import type {TeamMemberRecord, TeamRecord} from '@/model/teams/types';
import type {BotRecord, SessionRecord, TermsOfServiceRecord, UserRecord, UserStatusRecord} from '@/model/users/types';
import type {Call} from './rules/calls';

/** A user with what never leaves the server. */
export interface UserRow extends UserRecord {
    password: string;
    /** Asked for at sign-in when set. */
    mfaToken?: string;
    picture?: StoredFile;
}

export interface StoredFile {
    content: Uint8Array;
    type: string;
}

export interface TeamRow extends TeamRecord {
    /** Whoever knows it may join. */
    invite_id: string;
    icon?: StoredFile;
}

export interface FileRow extends FileInfoRecord {
    channel_id: string;
    stored: StoredFile;
}

/** A record as it leaves the server, without the bytes that are kept for it. */
export function withoutStored<T extends {stored: StoredFile}>({stored, ...record}: T): Omit<T, 'stored'> {
    return record;
}

export interface EmojiRow extends CustomEmojiRecord {
    stored: StoredFile;
}

export interface SessionRow extends SessionRecord {
    token: string;
    csrf: string;
    device_id: string;
    /** Where there were messages that the device was notified of, and that were not read since. */
    notifiedChannels: Set<string>;
}

/** One user's reading of one thread. */
export interface ThreadMembership {
    following: boolean;
    /** What was written at or after it is unread. */
    last_viewed_at: number;
    last_update_at: number;
}

/** Everything the server knows, for as long as it runs. Nested maps: the first key owns the second. */
export class Db {
    config: ClientConfig = {};
    users = new Map<string, UserRow>();
    statuses = new Map<string, UserStatusRecord>();
    /** By token. */
    sessions = new Map<string, SessionRow>();
    /** User id to "category--name" to preference. */
    preferences = new Map<string, Map<string, PreferenceRecord>>();
    roles = new Map<string, RoleRecord>();
    bots = new Map<string, BotRecord>();

    teams = new Map<string, TeamRow>();
    /** Team id to user id to membership. */
    teamMembers = new Map<string, Map<string, TeamMemberRecord>>();

    channels = new Map<string, ChannelRecord>();
    /** Channel id to user id to membership. */
    channelMembers = new Map<string, Map<string, ChannelMemberRecord>>();
    /** User id to team id to the sidebar's categories, in order. */
    categories = new Map<string, Map<string, ChannelCategoryRecord[]>>();

    posts = new Map<string, PostRecord>();
    /** Channel id to its posts, deleted ones included, oldest first. */
    channelPosts = new Map<string, PostRecord[]>();
    /** Root post id to its replies, deleted ones included, oldest first. */
    replies = new Map<string, PostRecord[]>();
    /** User id to the ids that the user's devices gave to posts, to the posts' own ids. */
    pendingPosts = new Map<string, Map<string, string>>();
    /** Post id to the users it mentions, as found when it was written. */
    mentions = new Map<string, ReadonlySet<string>>();
    /** Post id to its reactions. */
    reactions = new Map<string, ReactionRecord[]>();
    /** Root post id to user id to membership. */
    threads = new Map<string, Map<string, ThreadMembership>>();
    files = new Map<string, FileRow>();
    /** File id to the key that opens the file to whoever has it. */
    publicLinks = new Map<string, string>();
    emojis = new Map<string, EmojiRow>();
    /** What lies behind links, told instead of fetched: URL to what a page says of itself, and to a picture's size. */
    pages = new Map<string, LinkMetadata>();
    images = new Map<string, PostImage>();
    /** Shortened links to where they lead. */
    redirects = new Map<string, string>();
    /** Channel id to whether voice calls may be held there. */
    callsEnabled = new Map<string, boolean>();
    /** Channel id to the call that is held there now. */
    calls = new Map<string, Call>();

    groups = new Map<string, GroupRecord>();
    /** Group id to the ids of its members. */
    groupMembers = new Map<string, Set<string>>();
    groupTeams: GroupTeamLink[] = [];
    groupChannels: GroupChannelLink[] = [];

    commands = new Map<string, CommandRecord>();
    remoteClusters = new Map<string, RemoteClusterRecord>();
    terms?: TermsOfServiceRecord;
    retention: Required<DataRetentionPolicies> = {
        global: {message_deletion_enabled: false, message_retention_cutoff: 0},
        teams: [],
        channels: [],
    };
}

/** The inner map of a nested pair of maps, made when it is missing. */
export function inner<K, V>(outer: Map<string, Map<K, V>>, key: string): Map<K, V> {
    let map = outer.get(key);
    if (!map) {
        map = new Map();
        outer.set(key, map);
    }
    return map;
}
