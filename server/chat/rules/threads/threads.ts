import type {PostRecord} from '@/model/posts/types';
import type {UserThreadList, UserThreadRecord} from '@/model/threads';
import type {Chat} from '../../chat';
import {inner, type ThreadMembership, type UserRow} from '../../db';
import {presentPost} from '../posts/post_view';
import {collapsesThreads} from './collapsed_threads';
import {liveReplies, summarize, threadMembership} from './replies';

function changeMembership(chat: Chat, userId: string, rootId: string, changes: Partial<ThreadMembership>): void {
    const membership = threadMembership(chat, userId, rootId) ?? {following: false, last_viewed_at: 0};
    inner(chat.db.threads, rootId).set(userId, {...membership, ...changes, last_update_at: chat.now()});
}

/** A thread as one user sees it: how far it was read and what is new in it. */
export function presentThread(chat: Chat, userId: string, root: PostRecord, extended: boolean): UserThreadRecord {
    const {following = false, last_viewed_at = 0} = threadMembership(chat, userId, root.id) ?? {};
    const replies = liveReplies(chat, root.id);
    const unread = replies.filter(reply => reply.create_at >= last_viewed_at);
    return {
        id: root.id,
        ...summarize(chat, replies, extended),
        last_viewed_at,
        post: presentPost(chat, root, {viewerId: userId, extended}),
        is_following: following,
        unread_replies: unread.length,
        unread_mentions: unread.filter(reply => chat.db.mentions.get(reply.id)?.has(userId)).length,
    };
}

const teamOfThread = ({db}: Chat, root: PostRecord): string => db.channels.get(root.channel_id)?.team_id ?? '';

/** Brings the thread up to date for everyone who follows it apart from its channel. */
export function publishThread(chat: Chat, root: PostRecord): void {
    for (const [userId, {following}] of chat.db.threads.get(root.id) ?? []) {
        if (following && collapsesThreads(chat, userId)) {
            const thread = JSON.stringify(presentThread(chat, userId, root, true));
            const team = teamOfThread(chat, root);
            chat.hub.publish('thread_updated', {thread}, {user_id: userId, team_id: team, channel_id: root.channel_id});
        }
    }
}

/** Whoever begins, answers or is mentioned in a thread follows it from there on, and hears of the new reply. */
export function followReply(chat: Chat, root: PostRecord, reply: PostRecord): void {
    const {db} = chat;
    const isNew = (userId: string) => !threadMembership(chat, userId, root.id);
    const from = {following: true, last_viewed_at: reply.create_at};
    if (isNew(root.user_id)) {
        changeMembership(chat, root.user_id, root.id, from);
    }
    for (const userId of db.mentions.get(reply.id) ?? []) {
        changeMembership(chat, userId, root.id, isNew(userId) ? from : {following: true});
    }
    changeMembership(chat, reply.user_id, root.id, {following: true, last_viewed_at: reply.create_at + 1});
    publishThread(chat, root);
}

/** Reading a thread up to a time before its last reply is how a user marks it unread, which only followers do. */
export function readThread(chat: Chat, user: UserRow, teamId: string, root: PostRecord, time: number): void {
    changeMembership(chat, user.id, root.id, {following: true, last_viewed_at: time});
    const {unread_replies, unread_mentions} = presentThread(chat, user.id, root, false);
    const change = {thread_id: root.id, channel_id: root.channel_id, timestamp: time, unread_replies, unread_mentions};
    chat.hub.publish('thread_read_changed', change, {user_id: user.id, team_id: teamId});
}

export function followThread(chat: Chat, user: UserRow, teamId: string, root: PostRecord, state: boolean): void {
    const isNew = !threadMembership(chat, user.id, root.id);
    changeMembership(chat, user.id, root.id, {following: state, ...(isNew && {last_viewed_at: chat.now()})});
    chat.hub.publish('thread_follow_changed', {thread_id: root.id, state}, {user_id: user.id, team_id: teamId});
}

/** The answered threads that the user follows in the team and in conversations, which belong to every team. */
function followedThreads({db}: Chat, userId: string, teamId: string): PostRecord[] {
    return [...db.threads].flatMap(([rootId, memberships]) => {
        const root = memberships.get(userId)?.following ? db.posts.get(rootId) : undefined;
        const channel = root && db.channels.get(root.channel_id);
        const isHere = channel?.team_id === teamId || channel?.team_id === '';
        return root && isHere && db.channelMembers.get(root.channel_id)?.has(userId) ? [root] : [];
    });
}

export function readAllThreads(chat: Chat, user: UserRow, teamId: string): void {
    const now = chat.now();
    for (const root of followedThreads(chat, user.id, teamId)) {
        changeMembership(chat, user.id, root.id, {last_viewed_at: now});
    }
    chat.hub.publish('thread_read_changed', {timestamp: now}, {user_id: user.id, team_id: teamId});
}

/** For a user who reads replies in the channel itself. */
export function readThreadsOf(chat: Chat, userId: string, channelId: string): void {
    for (const [rootId, memberships] of chat.db.threads) {
        if (memberships.has(userId) && chat.db.posts.get(rootId)?.channel_id === channelId) {
            changeMembership(chat, userId, rootId, {last_viewed_at: chat.now()});
        }
    }
}

export interface ThreadQuery {
    /** Thread ids: only older ones, or only newer ones. */
    before: string;
    after: string;
    size: number;
    since: number;
    unread: boolean;
    deleted: boolean;
    extended: boolean;
}

/** One page of the followed threads, the last answered first, with the counts of all of them. */
export function listThreads(chat: Chat, user: UserRow, teamId: string, query: ThreadQuery): UserThreadList {
    const all = followedThreads(chat, user.id, teamId)
        .filter(root => query.deleted || !root.delete_at)
        .map(root => presentThread(chat, user.id, root, query.extended))
        .filter(thread => thread.reply_count > 0)
        .sort((a, b) => b.last_reply_at - a.last_reply_at);
    const changedAt = ({id, last_reply_at}: UserThreadRecord) =>
        Math.max(last_reply_at, threadMembership(chat, user.id, id)?.last_update_at ?? 0);
    const indexOf = (id: string) => all.findIndex(thread => thread.id === id);

    const asked = all
        .slice(
            query.before ? indexOf(query.before) + 1 : 0,
            query.after ? Math.max(indexOf(query.after), 0) : undefined,
        )
        .filter(thread => !query.unread || thread.unread_replies > 0)
        .filter(thread => changedAt(thread) >= query.since);
    return {
        threads: query.after ? asked.slice(-query.size) : asked.slice(0, query.size),
        total: all.length,
        total_unread_threads: all.filter(thread => thread.unread_replies > 0).length,
        total_unread_mentions: all.reduce((sum, thread) => sum + thread.unread_mentions, 0),
    };
}
