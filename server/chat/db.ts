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

/** A user with the fields that are missing in the records for clients. */
export interface UserRow extends UserRecord {
    password: string;
    /** The code that the user has to enter at sign-in. Undefined without multi-factor authentication. */
    mfaToken?: string;
    picture?: StoredFile;
}

export interface StoredFile {
    content: Uint8Array;
    type: string;
}

export interface TeamRow extends TeamRecord {
    /** A secret: users who know it may join the team. */
    invite_id: string;
    icon?: StoredFile;
}

export interface FileRow extends FileInfoRecord {
    channel_id: string;
    stored: StoredFile;
}

/** Returns a record without the content of its file, to send it to clients. */
export function withoutStored<T extends {stored: StoredFile}>({stored, ...record}: T): Omit<T, 'stored'> {
    return record;
}

export interface EmojiRow extends CustomEmojiRecord {
    stored: StoredFile;
}

export interface SessionRow extends SessionRecord {
    token: string;
    /** Writes that are authenticated by a cookie have to send it, too. */
    csrf: string;
    /** The address for push notifications. Empty without any. */
    device_id: string;
    /** The ids of channels and threads with unread messages that the device was notified of. */
    notifiedIds: Set<string>;
}

/** Whether a user follows a thread, and how far the user has read it. */
export interface ThreadMembership {
    following: boolean;
    /** Replies from this time on are unread. */
    last_viewed_at: number;
    /** When this membership was changed, not the thread. */
    last_update_at: number;
}

/** The server's data, which is lost when the process ends. Comments name the keys of each map, from the outside in. */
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
    /** User id to `pending_post_id`, which the user's device has chosen, to the post's id. */
    pendingPosts = new Map<string, Map<string, string>>();
    /** Post id to the ids of the users whom the post mentioned when it was created. */
    mentions = new Map<string, ReadonlySet<string>>();
    /** Post id to its reactions. */
    reactions = new Map<string, ReactionRecord[]>();
    /** Root post id to user id to membership. */
    threads = new Map<string, Map<string, ThreadMembership>>();
    files = new Map<string, FileRow>();
    /** File id to the secret in the file's public link. */
    publicLinks = new Map<string, string>();
    emojis = new Map<string, EmojiRow>();
    /** URL to the metadata of a linked page, and to the size of a linked picture. The server never fetches links. */
    pages = new Map<string, LinkMetadata>();
    images = new Map<string, PostImage>();
    /** Shortened URL to its target. */
    redirects = new Map<string, string>();
    /** Channel id to whether voice calls are allowed there. */
    callsEnabled = new Map<string, boolean>();
    /** Channel id to its running call. */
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

/** Returns the inner map of a nested pair of maps, creating it on first use. */
export function getInnerMap<K, V>(outer: Map<string, Map<K, V>>, key: string): Map<K, V> {
    let map = outer.get(key);
    if (!map) {
        map = new Map();
        outer.set(key, map);
    }
    return map;
}
