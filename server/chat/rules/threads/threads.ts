import type {PostRecord} from '@/model/posts/types';
import type {UserThreadList, UserThreadRecord} from '@/model/threads';
import {notifyOfReading} from '../../../push/notify';
import type {Chat} from '../../chat';
import {getInnerMap, type ThreadMembership, type UserRow} from '../../db';
import {presentPost} from '../posts/post_view';
import {hasCollapsedThreads} from './collapsed_threads';
import {getReplies, getThreadMembership, summarizeThread} from './replies';

function changeMembership(
    chat: Chat,
    userId: string,
    rootId: string,
    changes: Partial<ThreadMembership>,
    last_update_at = chat.now(),
): void {
    const membership = getThreadMembership(chat, userId, rootId) ?? {following: false, last_viewed_at: 0};
    getInnerMap(chat.db.threads, rootId).set(userId, {...membership, ...changes, last_update_at});
}

/** Returns a thread as it is sent to a user, with the user's unread counts. */
export function toThreadRecord(chat: Chat, userId: string, root: PostRecord, extended: boolean): UserThreadRecord {
    const {following = false, last_viewed_at = 0} = getThreadMembership(chat, userId, root.id) ?? {};
    const replies = getReplies(chat, root.id);
    const unread = replies.filter(reply => reply.create_at >= last_viewed_at);
    return {
        id: root.id,
        ...summarizeThread(chat, replies, extended),
        last_viewed_at,
        post: presentPost(chat, root, {viewerId: userId, extended}),
        is_following: following,
        unread_replies: unread.length,
        unread_mentions: unread.filter(reply => chat.db.mentions.get(reply.id)?.has(userId)).length,
    };
}

const getTeamId = ({db}: Chat, root: PostRecord): string => db.channels.get(root.channel_id)?.team_id ?? '';

/** Sends a changed thread to its followers who have collapsed threads. */
export function publishThread(chat: Chat, root: PostRecord): void {
    for (const [userId, {following}] of chat.db.threads.get(root.id) ?? []) {
        if (following && hasCollapsedThreads(chat, userId)) {
            const thread = JSON.stringify(toThreadRecord(chat, userId, root, true));
            const team = getTeamId(chat, root);
            chat.hub.publish('thread_updated', {thread}, {user_id: userId, team_id: team, channel_id: root.channel_id});
        }
    }
}

/**
 * Makes a reply's author and the mentioned users follow the thread, and also the thread's author, unless that user has
 * unfollowed it. For new followers, this reply is the first unread one, but its author has read it. Then publishes the
 * thread.
 */
export function updateFollowers(chat: Chat, root: PostRecord, reply: PostRecord): void {
    const {db} = chat;
    const isNew = (userId: string) => !getThreadMembership(chat, userId, root.id);
    const newFollower = {following: true, last_viewed_at: reply.create_at};
    if (isNew(root.user_id)) {
        changeMembership(chat, root.user_id, root.id, newFollower);
    }
    for (const userId of db.mentions.get(reply.id) ?? []) {
        changeMembership(chat, userId, root.id, isNew(userId) ? newFollower : {following: true});
    }
    changeMembership(chat, reply.user_id, root.id, {following: true, last_viewed_at: reply.create_at + 1});
    publishThread(chat, root);
}

/** Marks the replies before a time as read, and the others as unread. The user follows the thread from then on. */
export function readThread(chat: Chat, user: UserRow, teamId: string, root: PostRecord, time: number): void {
    changeMembership(chat, user.id, root.id, {following: true, last_viewed_at: time});
    const {unread_replies, unread_mentions} = toThreadRecord(chat, user.id, root, false);
    const change = {thread_id: root.id, channel_id: root.channel_id, timestamp: time, unread_replies, unread_mentions};
    chat.hub.publish('thread_read_changed', change, {user_id: user.id, team_id: teamId});
    if (unread_replies === 0) {
        notifyOfReading(chat, user.id, root.channel_id, root.id);
    }
}

/** Makes the user follow a thread, or unfollow it if `state` is false. */
export function followThread(chat: Chat, user: UserRow, teamId: string, root: PostRecord, state: boolean): void {
    const isNew = !getThreadMembership(chat, user.id, root.id);
    changeMembership(chat, user.id, root.id, {following: state, ...(isNew && {last_viewed_at: chat.now()})});
    chat.hub.publish('thread_follow_changed', {thread_id: root.id, state}, {user_id: user.id, team_id: teamId});
}

/**
 * Returns the root posts of the threads that the user follows in a team. Direct and group channels belong to every
 * team.
 */
function getFollowedThreads({db}: Chat, userId: string, teamId: string): PostRecord[] {
    return [...db.threads].flatMap(([rootId, memberships]) => {
        const root = memberships.get(userId)?.following ? db.posts.get(rootId) : undefined;
        const channel = root && db.channels.get(root.channel_id);
        const isHere = channel?.team_id === teamId || channel?.team_id === '';
        return root && isHere && db.channelMembers.get(root.channel_id)?.has(userId) ? [root] : [];
    });
}

/** Marks the threads that the user follows in a team, and in direct and group channels, as read. */
export function readAllThreads(chat: Chat, user: UserRow, teamId: string): void {
    const now = chat.now();
    for (const root of getFollowedThreads(chat, user.id, teamId)) {
        changeMembership(chat, user.id, root.id, {last_viewed_at: now}, now);
        notifyOfReading(chat, user.id, root.channel_id, root.id);
    }
    chat.hub.publish('thread_read_changed', {timestamp: now}, {user_id: user.id, team_id: teamId});
}

/** Marks the channel's threads that the user follows, or has followed, as read. Sends no event. */
export function readChannelThreads(chat: Chat, userId: string, channelId: string): void {
    // One time for all: `chat.now` never returns the same twice, and would run ahead of the clock.
    const now = chat.now();
    for (const [rootId, memberships] of chat.db.threads) {
        if (memberships.has(userId) && chat.db.posts.get(rootId)?.channel_id === channelId) {
            changeMembership(chat, userId, rootId, {last_viewed_at: now}, now);
        }
    }
}

export interface ThreadQuery {
    /** The id of a thread. The page begins with the next older one. */
    before: string;
    /** The id of a thread. The page ends with the next newer one. */
    after: string;
    size: number;
    /** Leaves out threads that have not changed since this time. */
    since: number;
    /** Leaves out threads without unread replies. */
    unread: boolean;
    /** Includes deleted threads. */
    deleted: boolean;
    /** Returns the participants as complete users, not just ids. */
    extended: boolean;
}

/** Returns a page of the threads that the user follows, latest reply first, with the unread counts of all of them. */
export function listThreads(chat: Chat, user: UserRow, teamId: string, query: ThreadQuery): UserThreadList {
    const all = getFollowedThreads(chat, user.id, teamId)
        .filter(root => query.deleted || !root.delete_at)
        .map(root => toThreadRecord(chat, user.id, root, query.extended))
        .filter(thread => thread.reply_count > 0)
        .sort((a, b) => b.last_reply_at - a.last_reply_at);
    const changedAt = ({id, last_reply_at}: UserThreadRecord) =>
        Math.max(last_reply_at, getThreadMembership(chat, user.id, id)?.last_update_at ?? 0);
    const indexOf = (id: string) => all.findIndex(thread => thread.id === id);

    const matching = all
        .slice(
            query.before ? indexOf(query.before) + 1 : 0,
            query.after ? Math.max(indexOf(query.after), 0) : undefined,
        )
        .filter(thread => !query.unread || thread.unread_replies > 0)
        .filter(thread => changedAt(thread) >= query.since);
    return {
        threads: query.after ? matching.slice(-query.size) : matching.slice(0, query.size),
        total: all.length,
        total_unread_threads: all.filter(thread => thread.unread_replies > 0).length,
        total_unread_mentions: all.reduce((sum, thread) => sum + thread.unread_mentions, 0),
    };
}
