import type {PostRecord} from '@/model/posts/types';
import type {StoredThread, ThreadCountsRecord, UserThreadList, UserThreadRecord} from '@/model/threads';
import type {ThreadsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {byId, drop, mapValues, merge, put, putAll, removeItem, union, withItem} from '@/utils/records';
import type {Action} from '../actions';
import {combineReducers, type Reducer, slice} from '../slice';
import {onReceivedPosts} from './posts/handlers';
import {getReplyChanges} from './posts/reply_changes';

export interface ThreadTypes {
    ALL_TEAM_THREADS_READ: {data: {team_id: string}};
    FOLLOW_CHANGED_THREAD: {data: {id: string; team_id: string; following: boolean}};
    READ_CHANGED_THREAD: {
        data: {
            id: string;
            teamId: string;
            channelId?: string;
            lastViewedAt: number;
            prevUnreadMentions: number;
            newUnreadMentions: number;
            prevUnreadReplies: number;
            newUnreadReplies: number;
        };
    };
    RECEIVED_THREAD: {data: {thread: UserThreadRecord; team_id: string}};
    /** `removeOldThreads` replaces the team's list of threads. Otherwise, the threads are added to it. */
    RECEIVED_THREADS: {data: UserThreadList & {team_id: string; removeOldThreads?: boolean}};
}

/** Updates a thread. For a thread that was never loaded, it stores only these fields. */
const change = (threads: ById<StoredThread>, id: string, fields: StoredThread): ById<StoredThread> =>
    put(threads, id, merge(threads[id] ?? {}, fields));

/**
 * Updates a thread from a newer copy of its root post, because some changes are not reported by an event. Copies
 * without participants and reply time are ignored.
 */
function updateFromRoot(threads: ById<StoredThread>, post: PostRecord): ById<StoredThread> {
    const thread = threads[post.id];
    const {reply_count, participants, last_reply_at} = post;
    return thread?.post &&
        (participants || last_reply_at) &&
        post.update_at > thread.post.update_at &&
        post.update_at >= (thread.last_reply_at ?? 0)
        ? put(threads, post.id, merge(thread, {post, reply_count, participants, last_reply_at}))
        : threads;
}

/** Updates the thread to which a new reply belongs. */
function updateFromReply(threads: ById<StoredThread>, post: PostRecord): ById<StoredThread> {
    const thread = threads[post.root_id];
    return thread ? put(threads, post.root_id, merge(thread, getReplyChanges(thread, post, thread.post))) : threads;
}

const NOTHING_UNREAD = {unread_mentions: 0, unread_replies: 0};

/** The threads by the id of their root post. */
export const threadsReducer = slice<ById<StoredThread>>(
    {},
    {
        RECEIVED_THREADS: (threads, {data}) => putAll<StoredThread>(threads, data.threads, ({id = ''}) => id),
        RECEIVED_THREAD: (threads, {data}) => put(threads, data.thread.id, data.thread),
        READ_CHANGED_THREAD: (threads, {data}) =>
            change(threads, data.id, {
                last_viewed_at: data.lastViewedAt,
                unread_mentions: data.newUnreadMentions,
                unread_replies: data.newUnreadReplies,
                is_following: true,
            }),
        FOLLOW_CHANGED_THREAD: (threads, {data}) => change(threads, data.id, {is_following: data.following}),
        ALL_TEAM_THREADS_READ: threads => mapValues(threads, thread => merge(thread, NOTHING_UNREAD)),
        POST_REMOVED: (threads, {data}) => (data.root_id ? threads : drop(threads, data.id)),
        ...onReceivedPosts((threads, posts) => posts.reduce(updateFromRoot, threads)),
        RECEIVED_NEW_POST: (threads, {data}) => updateFromReply(threads, data),
        RECEIVED_NEW_POSTS: (threads, {data}) => data.reduce(updateFromReply, threads),
    },
);

/** The ids of each team's threads. */
export const threadsInTeamReducer = slice<ById<string[]>>(
    {},
    {
        RECEIVED_THREADS: (teams, {data}) => {
            const stored = data.removeOldThreads ? [] : (teams[data.team_id] ?? []);
            return put(teams, data.team_id, union(stored, data.threads.map(byId)));
        },
        RECEIVED_THREAD: (teams, {data}) =>
            put(teams, data.team_id, withItem(teams[data.team_id] ?? [], data.thread.id)),
        LEAVE_TEAM: (teams, {data}) => (data ? drop(teams, data.id) : teams),
        POST_REMOVED: (teams, {data}) => {
            const holder = Object.entries(teams).find(([, ids]) => !data.root_id && ids.includes(data.id));
            return holder ? put(teams, holder[0], removeItem(holder[1], data.id)) : teams;
        },
    },
);

/** Changes the counts of a team, which start at 0. */
const count = (
    counts: ById<ThreadCountsRecord>,
    teamId: string,
    change: (stored: ThreadCountsRecord) => Partial<ThreadCountsRecord>,
): ById<ThreadCountsRecord> => {
    const stored = counts[teamId] ?? {total: 0, total_unread_threads: 0, total_unread_mentions: 0};
    return put(counts, teamId, merge(stored, change(stored)));
};

/** The numbers of followed threads, of unread ones and of unread mentions in them, by team id. */
export const countsReducer = slice<ById<ThreadCountsRecord>>(
    {},
    {
        RECEIVED_THREADS: (counts, {data: {team_id, total, total_unread_threads, total_unread_mentions}}) =>
            count(counts, team_id, () => ({total, total_unread_threads, total_unread_mentions})),
        READ_CHANGED_THREAD: (counts, {data}) =>
            count(counts, data.teamId, ({total_unread_threads, total_unread_mentions}) => ({
                total_unread_threads:
                    total_unread_threads + Number(data.newUnreadReplies > 0) - Number(data.prevUnreadReplies > 0),
                total_unread_mentions: total_unread_mentions + data.newUnreadMentions - data.prevUnreadMentions,
            })),
        ALL_TEAM_THREADS_READ: (counts, {data}) =>
            count(counts, data.team_id, () => ({total_unread_threads: 0, total_unread_mentions: 0})),
        LEAVE_TEAM: (counts, {data}) => (data ? drop(counts, data.id) : counts),
    },
);

const parts = combineReducers<ThreadsState>({
    threads: threadsReducer,
    threadsInTeam: threadsInTeamReducer,
    counts: countsReducer,
});

/**
 * Marks threads as read, and subtracts them from the unread counts of all teams that list them. Several teams list the
 * threads of a direct channel.
 */
const clearUnreads = (state: ThreadsState, ids: string[]): ThreadsState => {
    const reads = ids.flatMap(id => {
        const {last_viewed_at = 0, unread_replies = 0, unread_mentions = 0} = state.threads[id] ?? {};
        const change = {
            id,
            lastViewedAt: last_viewed_at,
            prevUnreadMentions: unread_mentions,
            newUnreadMentions: 0,
            prevUnreadReplies: unread_replies,
            newUnreadReplies: 0,
        };
        return Object.keys(state.threadsInTeam)
            .filter(teamId => (unread_replies || unread_mentions) && state.threadsInTeam[teamId]?.includes(id))
            .map((teamId): Action => ({type: 'READ_CHANGED_THREAD', data: {...change, teamId}}));
    });
    return reads.reduce(parts, state);
};

const clearUnreadsOf = (state: ThreadsState, {data}: {data: {id: string}}): ThreadsState =>
    clearUnreads(state, [data.id]);

const removals = slice<ThreadsState>(
    {threads: {}, threadsInTeam: {}, counts: {}},
    {
        POST_DELETED: clearUnreadsOf,
        POST_REMOVED: clearUnreadsOf,
        FOLLOW_CHANGED_THREAD: (state, action) => (action.data.following ? state : clearUnreadsOf(state, action)),
        LEAVE_CHANNEL: (state, {data}) => {
            const left = Object.keys(state.threads).filter(id => state.threads[id]?.post?.channel_id === data.id);
            const {threads, threadsInTeam, counts} = clearUnreads(state, left);
            return left.length
                ? {
                      threads: drop(threads, ...left),
                      threadsInTeam: mapValues(threadsInTeam, ids => removeItem(ids, ...left)),
                      counts,
                  }
                : state;
        },
    },
);

/**
 * The threads that the user follows. An unfollowed one stays stored with `is_following: false`. It counts as read, and
 * so does a deleted one.
 */
export const threads: Reducer<ThreadsState> = (state, action) => parts(removals(state, action), action);
