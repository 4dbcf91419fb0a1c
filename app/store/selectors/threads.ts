import type {PostRecord} from '@/model/posts/types';
import type {StoredThread, ThreadCountsRecord, UserThreadRecord} from '@/model/threads';
import {lookUp} from '@/store/fields';
import {createIdsSelector, createSelector} from '@/store/selectors/memoize/create';
import {getPost} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import {byId} from '@/utils/records';
import {getCurrentTeamId} from './current';

export const getThreads = (state: GlobalState) => state.entities.threads.threads;
export const getThreadsInTeam = (state: GlobalState) => state.entities.threads.threadsInTeam;

const atLeastZero = (counts: ThreadCountsRecord): ThreadCountsRecord => ({
    total: Math.max(counts.total, 0),
    total_unread_threads: Math.max(counts.total_unread_threads, 0),
    total_unread_mentions: Math.max(counts.total_unread_mentions, 0),
});

/** Events that come out of order can leave a count below 0 for a while, which would hide unread threads elsewhere. */
export const getThreadCounts = createSelector([(state: GlobalState) => state.entities.threads.counts], stored =>
    Object.values(stored).some(counts => Object.values(counts).some(count => count < 0))
        ? Object.fromEntries(Object.entries(stored).map(([teamId, counts]) => [teamId, atLeastZero(counts)]))
        : stored,
);

export const getTeamThreadCounts = (state: GlobalState, teamId: string): ThreadCountsRecord | undefined =>
    getThreadCounts(state)[teamId];

export const getThreadCountsInCurrentTeam = (state: GlobalState): ThreadCountsRecord | undefined =>
    getTeamThreadCounts(state, getCurrentTeamId(state));

const threadsOfPosts = new WeakMap<PostRecord, UserThreadRecord>();

/** What is known of a thread from its root post alone. The same post gives the same record. */
function threadFromPost(post: PostRecord, isFollowing = post.is_following ?? undefined): UserThreadRecord {
    let thread = threadsOfPosts.get(post);
    if (!thread || thread.is_following !== isFollowing) {
        thread = {
            id: post.id,
            is_following: isFollowing,
            reply_count: post.reply_count ?? 0,
            participants: post.participants ?? null,
            post,
            last_reply_at: post.last_reply_at ?? 0,
            last_viewed_at: 0,
            unread_mentions: 0,
            unread_replies: 0,
        };
        threadsOfPosts.set(post, thread);
    }
    return thread;
}

/** The thread as far as the store knows it. With `fallbackToPost`, its root post stands in for a missing record. */
export function getThread(state: GlobalState, threadId: string, fallbackToPost = false): StoredThread | null {
    const thread = lookUp(state.entities.threads, 'threads', threadId);
    const post = fallbackToPost && !thread?.id ? getPost(state, threadId) : undefined;
    return post && !post.root_id ? threadFromPost(post, thread?.is_following || undefined) : (thread ?? null);
}

/** Direct and group channels belong to no team: their threads count as the current team's. */
export function getThreadTeamId(state: GlobalState, threadId: string): string {
    const channelId = getThread(state, threadId, true)?.post?.channel_id ?? '';
    return state.entities.channels.channels[channelId]?.team_id || getCurrentTeamId(state);
}

const NO_IDS: string[] = [];

export const getThreadsInCurrentTeam = (state: GlobalState): string[] =>
    getThreadsInTeam(state)[getCurrentTeamId(state)] ?? NO_IDS;

const orderOfThreads = (isListed: (thread: StoredThread) => boolean) =>
    createIdsSelector([getThreadsInCurrentTeam, getThreads], (ids, threads) =>
        ids
            .flatMap(id => {
                const thread = threads[id];
                return thread && isListed(thread) ? {id, time: thread.last_reply_at ?? 0} : [];
            })
            .sort((a, b) => b.time - a.time)
            .map(byId),
    );

export const getThreadOrderInCurrentTeam = orderOfThreads(thread => Boolean(thread.is_following));

export const getUnreadThreadOrderInCurrentTeam = orderOfThreads(thread =>
    Boolean(thread.unread_replies || thread.unread_mentions),
);

export const getViewingGlobalThreads = (state: GlobalState): boolean => state.views.threads.viewingGlobalThreads;
export const getViewingGlobalThreadsUnread = (state: GlobalState): boolean =>
    state.views.threads.viewingGlobalThreadsUnreads;

/** Up to when the user has read a thread. A mark that this device set lies on the first unread post itself. */
export function getThreadLastViewedAt(state: GlobalState, threadId: string): number {
    const mark = state.views.threads.lastViewedAt[threadId];
    return mark ? mark - 1 : (getThreads(state)[threadId]?.last_viewed_at ?? 0);
}
