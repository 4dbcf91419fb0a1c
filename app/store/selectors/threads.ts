import type {PostRecord} from '@/model/posts/types';
import type {StoredThread, ThreadCountsRecord, UserThreadRecord} from '@/model/threads';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {getPost} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import {byId} from '@/utils/records';
import {getTeamIdOfChannel} from './channels/channels';
import {getCurrentChannelId, getCurrentTeamId} from './current';
import {getDeepLinkUrl} from './views';

/** The stored threads by id. */
export const getThreads = (state: GlobalState) => state.entities.threads.threads;
/** The ids of the stored threads of every team, by team id. */
export const getThreadsInTeam = (state: GlobalState) => state.entities.threads.threadsInTeam;

const atLeastZero = (counts: ThreadCountsRecord): ThreadCountsRecord => ({
    total: Math.max(counts.total, 0),
    total_unread_threads: Math.max(counts.total_unread_threads, 0),
    total_unread_mentions: Math.max(counts.total_unread_mentions, 0),
});

/**
 * The numbers of followed threads, of unread ones and of unread mentions in them, by team id. When events arrive in the
 * wrong order, stored counts are negative for a while. They are returned as 0, because they would hide the unread
 * threads of other teams.
 */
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

/** Builds a thread record from its root post. The same post gives the same object. */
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

/** Returns the stored thread. With `fallbackToPost`, a missing record is built from the root post. */
export function getThread(state: GlobalState, threadId: string, fallbackToPost = false): StoredThread | null {
    const thread = getThreads(state)[threadId];
    const post = fallbackToPost && !thread?.id ? getPost(state, threadId) : undefined;
    return post && !post.root_id ? threadFromPost(post, thread?.is_following || undefined) : (thread ?? null);
}

/** Returns the team of a thread. Threads of direct and group channels belong to the current team. */
export function getThreadTeamId(state: GlobalState, threadId: string): string {
    const channelId = getThread(state, threadId, true)?.post?.channel_id ?? '';
    return getTeamIdOfChannel(state, channelId);
}

const NO_IDS: string[] = [];

/** The ids of the current team's stored threads, in no order. */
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

/** The ids of the stored threads that the user follows in the current team, the latest reply first. */
export const getThreadOrderInCurrentTeam = orderOfThreads(thread => Boolean(thread.is_following));

/** The ids of the stored unread threads in the current team, the latest reply first. */
export const getUnreadThreadOrderInCurrentTeam = orderOfThreads(thread =>
    Boolean(thread.unread_replies || thread.unread_mentions),
);

/** Whether the list of all followed threads is open. */
export const getViewingGlobalThreads = (state: GlobalState): boolean => state.views.threads.viewingGlobalThreads;
/** Whether that list shows only unread threads. */
export const getViewingGlobalThreadsUnread = (state: GlobalState): boolean =>
    state.views.threads.viewingGlobalThreadsUnreads;

/** Whether another screen covers the channel. A thread counts as soon as it is selected. */
const isChannelCovered = (state: GlobalState): boolean =>
    state.views.channel.isCovered || state.entities.posts.selectedPostId !== '';

/**
 * The id of the current channel. Empty while another screen or the list of all followed threads covers it, and while the
 * app follows the link that has started it.
 */
export const getVisibleChannelId = (state: GlobalState): string =>
    isChannelCovered(state) || getViewingGlobalThreads(state) || getDeepLinkUrl(state)
        ? ''
        : getCurrentChannelId(state);

/**
 * Returns the time up to which the user has read a thread. The time set on this device is that of the first unread
 * post, so 1 ms is subtracted.
 */
export function getThreadLastViewedAt(state: GlobalState, threadId: string): number {
    const mark = state.views.threads.lastViewedAt[threadId];
    return mark ? mark - 1 : (getThreads(state)[threadId]?.last_viewed_at ?? 0);
}
