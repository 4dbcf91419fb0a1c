import {type Load, startLoad} from '@/actions/loads';
import {clearReadThreadNotifications} from '@/actions/notifications/clear_notifications';
import {receivedPosts} from '@/actions/posts/action_creators';
import {type ActionResult, type AsyncAction, callServer, tellFailure, withRetry} from '@/actions/server_call';
import {untilAnswered} from '@/actions/until_answered';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import type {ThreadPageOptions} from '@/client/threads';
import type {Participant, PostRecord} from '@/model/posts/types';
import type {StoredThread, UserThreadList, UserThreadRecord} from '@/model/threads';
import type {UserRecord} from '@/model/users/types';
import {ViewTypes} from '@/model/views';
import {type Action, type ActionOf, batchActions} from '@/store/actions';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getAllPosts, getPost} from '@/store/selectors/posts/posts';
import {getPostUserIds} from '@/store/selectors/posts/related_data';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getMyTeams} from '@/store/selectors/teams';
import {
    getThread as getStoredThread,
    getThreadsInTeam,
    getThreadTeamId,
    getViewingGlobalThreadsUnread,
} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {byId, merge} from '@/utils/records';
import type {RetryPolicy} from '@/utils/retry';

/*
 * Loads and updates the threads that the user follows. The store counts unread threads for each team, so every change
 * of a thread also updates these counts.
 */

/** Some answers have only the ids of the participants. */
const hasProfile = (user: Participant): user is UserRecord => user.username !== undefined;

/** Stores the participants and root posts of threads. */
function storeUsersAndPosts(state: GlobalState, threads: UserThreadRecord[]): Action[] {
    const participants = threads.flatMap(thread => thread.participants ?? []).filter(hasProfile);
    const posts = threads.map(
        ({id, post, participants, reply_count, last_reply_at}): PostRecord => ({
            ...getPost(state, id),
            ...post,
            participants,
            reply_count,
            last_reply_at,
        }),
    );
    return [
        {type: 'RECEIVED_PROFILES_LIST', data: participants.filter(({id}) => id !== getCurrentUserId(state))},
        receivedPosts({posts}),
    ];
}

const isLoaded = (thread: StoredThread | null): thread is UserThreadRecord => thread?.id !== undefined;

/** Returns the team's stored threads except the unread ones, and marks them as read. */
function getReadThreads(state: GlobalState, teamId: string, unread: UserThreadRecord[]): UserThreadRecord[] {
    const unreadIds = new Set(unread.map(byId));
    return (getThreadsInTeam(state)[teamId] ?? [])
        .filter(id => !unreadIds.has(id))
        .map(id => getStoredThread(state, id))
        .filter(isLoaded)
        .map(thread => merge(thread, {unread_replies: 0, unread_mentions: 0}));
}

/**
 * The number of requests for a list that keeps changing while it loads. The last response is stored even if it is
 * outdated.
 */
const MAX_TRIES = 3;

/**
 * Loads a page of the threads that the user follows in a team, the latest reply first. By default, loads only unread
 * ones.
 */
export const getThreads =
    (userId: string, teamId: string, options: ThreadPageOptions = {}): AsyncAction<UserThreadList> =>
    async (dispatch, getState) => {
        const {before, after, perPage = ViewTypes.CRT_CHUNK_SIZE, unread = true, since} = options;
        const request = callServer(client =>
            client.getUserThreads(userId, teamId, {...options, perPage, unread, extended: true}),
        );
        let result: ActionResult<UserThreadList>;
        let isStale: boolean;
        let requestedAt: number;
        let tries = 0;
        do {
            requestedAt = Date.now();
            const known = getState().entities.threads;
            result = await dispatch(request);
            isStale = getState().entities.threads !== known;
            tries += 1;
        } while (result.data && isStale && tries < MAX_TRIES);
        // A refresh shortens the list to its first page. A later page would leave a gap in it.
        const isListed = !before || getThreadsInTeam(getState())[teamId]?.includes(before);
        if (result.data && isListed) {
            const threads = result.data.threads.map(thread => ({...thread, is_following: true}));
            const isFirstPage = !before && !after && !since;
            // Servers limit the length of a page. The rest of a longer list stays.
            const isCut =
                threads.length >= ViewTypes.CRT_CHUNK_SIZE && threads.length < Math.min(perPage, result.data.total);
            // Only a full first page shows which stored threads are no longer followed.
            const removeOldThreads = isFirstPage && perPage >= ViewTypes.CRT_CHUNK_SIZE && !unread && !isCut;
            // If all unread threads fit into the page, the user has read the others, perhaps on another device.
            const read =
                isFirstPage && unread && threads.length < perPage ? getReadThreads(getState(), teamId, threads) : [];
            const data = {...result.data, threads: [...threads, ...read], team_id: teamId, removeOldThreads};
            dispatch(batchActions([{type: 'RECEIVED_THREADS', data}, ...storeUsersAndPosts(getState(), threads)]));
            clearReadThreadNotifications(data.threads, requestedAt);
            const userIds = getPostUserIds(threads.map(({post, participants}) => ({...post, participants})));
            dispatch(getMissingProfilesByIds(userIds));
            if (isStale) {
                dispatch(startLoad(threadPage(userId, teamId, options)));
            }
        }
        return result;
    };

/** Describes the load of a page of followed threads, so that a burst of events requests it only once or twice. */
const threadPage = (userId: string, teamId: string, options: ThreadPageOptions): Load => ({
    key: `threads of team ${teamId} ${JSON.stringify(options)}`,
    run: withRetry(getThreads(userId, teamId, options)),
});

/**
 * Loads the followed threads of the current team again, or only the unread ones if their tab is chosen. Loading only
 * those that have changed would miss the ones that the user no longer follows. Does nothing unless threads are
 * collapsed.
 */
export const refreshThreads =
    (retryPolicy?: RetryPolicy): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const state = getState();
        if (isCollapsedThreadsEnabled(state)) {
            const teamId = getCurrentTeamId(state);
            // Unread threads can be older than all others that are stored.
            const unread = getViewingGlobalThreadsUnread(state);
            // The user may have scrolled to later pages.
            const listed = unread ? 0 : (getThreadsInTeam(state)[teamId]?.length ?? 0);
            const options = {unread, perPage: Math.max(listed, ViewTypes.CRT_CHUNK_SIZE)};
            await dispatch(withRetry(getThreads(getCurrentUserId(state), teamId, options), retryPolicy));
        }
    };

/**
 * Loads the followed threads of the current team again, and then the unread ones of the other teams, one team after
 * another, because the app's badge counts them.
 */
export const refreshThreadsOfAllTeams =
    (retryPolicy?: RetryPolicy): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const state = getState();
        await dispatch(refreshThreads(retryPolicy));
        const others = getMyTeams(state).filter(({id}) => id !== getCurrentTeamId(state));
        for (const {id} of isCollapsedThreadsEnabled(state) ? others : []) {
            await dispatch(withRetry(getThreads(getCurrentUserId(state), id), retryPolicy));
        }
    };

/** Loads the unread counts of the current team again. */
export const recountThreads = (): Thunk<Promise<void>> => async (dispatch, getState) => {
    const state = getState();
    if (isCollapsedThreadsEnabled(state)) {
        const options = {unread: getViewingGlobalThreadsUnread(state), perPage: 5};
        await dispatch(startLoad(threadPage(getCurrentUserId(state), getCurrentTeamId(state), options)));
    }
};

/**
 * Returns the team whose counts change with a thread. The threads of direct and group channels belong to all teams, and
 * count in the current one.
 */
export const getCountingTeamId = (state: GlobalState, channelId: string, teamId = ''): string =>
    teamId && getAllChannels(state)[channelId]?.team_id !== '' ? teamId : getCurrentTeamId(state);

/** Returns a thread if it is included in the unread counts of the team, and null otherwise. */
export const getCountedThread = (state: GlobalState, teamId: string, threadId: string): StoredThread | null =>
    getThreadsInTeam(state)[teamId]?.includes(threadId) ? getStoredThread(state, threadId) : null;

interface ReadChange {
    lastViewedAt: number;
    prevUnreadMentions: number;
    newUnreadMentions: number;
    prevUnreadReplies: number;
    newUnreadReplies: number;
}

/**
 * Stores how far a thread was read, and that the user follows it. The unread counts change by the difference between
 * the `new…` and the `prev…` numbers.
 */
export const handleReadChanged = (
    id: string,
    teamId: string,
    channelId: string,
    change: ReadChange,
): ActionOf<'READ_CHANGED_THREAD'> => ({type: 'READ_CHANGED_THREAD', data: {id, teamId, channelId, ...change}});

/**
 * Stores whether the user follows a thread. One that they no longer follow also counts as read. `setThreadFollow`
 * changes it on the server.
 */
export const handleFollowChanged = (
    id: string,
    team_id: string,
    following: boolean,
): ActionOf<'FOLLOW_CHANGED_THREAD'> => ({type: 'FOLLOW_CHANGED_THREAD', data: {id, team_id, following}});

/** Whether the root post was deleted after this state of the thread. The store keeps only the time of such a post. */
function isDeleted(state: GlobalState, {id, post}: UserThreadRecord): boolean {
    const root = getAllPosts(state).get(id);
    return root !== undefined && !root.id && root.update_at >= post.update_at;
}

/**
 * Stores a followed thread and updates the counts of its team, unless its root post was deleted. Threads of direct
 * messages come without a team.
 */
export const handleThreadArrived =
    (arrived: UserThreadRecord, ofTeam: string): AsyncAction<UserThreadRecord> =>
    async (dispatch, getState) => {
        const state = getState();
        if (isDeleted(state, arrived)) {
            return {data: arrived};
        }
        const teamId = getCountingTeamId(state, arrived.post.channel_id, ofTeam);
        const thread = {...arrived, is_following: true};
        const counted = getCountedThread(state, teamId, thread.id);
        dispatch(
            batchActions([
                ...storeUsersAndPosts(state, [thread]),
                {type: 'RECEIVED_THREAD', data: {thread, team_id: teamId}},
                handleReadChanged(thread.id, teamId, thread.post.channel_id, {
                    lastViewedAt: thread.last_viewed_at,
                    prevUnreadMentions: counted?.unread_mentions ?? 0,
                    newUnreadMentions: thread.unread_mentions,
                    prevUnreadReplies: counted?.unread_replies ?? 0,
                    newUnreadReplies: thread.unread_replies,
                }),
            ]),
        );
        if (!counted?.id && (thread.reply_count > 1 || getStoredThread(state, thread.id)?.id)) {
            // The counts may have included some of its unread replies before.
            dispatch(recountThreads());
        }
        return {data: thread};
    };

/** Loads a followed thread and stores it. With `extended`, the participants come with their profiles. */
export const getThread =
    (userId: string, teamId: string, threadId: string, extended = false): AsyncAction<UserThreadRecord> =>
    async (dispatch, getState) => {
        const known = getStoredThread(getState(), threadId, true);
        const result = await dispatch(callServer(client => client.getUserThread(userId, teamId, threadId, extended)));
        if (!result.data) {
            return result;
        }
        const isStale = getStoredThread(getState(), threadId, true) !== known;
        return isStale
            ? dispatch(getThread(userId, teamId, threadId, extended))
            : dispatch(handleThreadArrived(result.data, teamId));
    };

/**
 * Clears the unread counts of a team in the store, and marks the stored threads of all teams as read.
 * `markAllThreadsInTeamRead` also does it on the server.
 */
export const handleAllMarkedRead = (teamId: string): ActionOf<'ALL_TEAM_THREADS_READ'> => ({
    type: 'ALL_TEAM_THREADS_READ',
    data: {team_id: teamId},
});

export const markAllThreadsInTeamRead =
    (userId: string, teamId: string): AsyncAction =>
    async (dispatch, getState) => {
        const known = getState().entities.threads;
        const {error} = await dispatch(callServer(client => client.updateThreadsReadForUser(userId, teamId)));
        if (error) {
            return {error};
        }
        const {threads} = getState().entities;
        if (threads === known) {
            dispatch(handleAllMarkedRead(teamId));
        } else if (threads.counts[teamId]?.total_unread_threads) {
            // Events have changed the threads in the meantime, maybe with new replies.
            dispatch(refreshThreads());
        }
        return {data: true};
    };

/** Follows or unfollows a thread on the server and in the store. Tells the user if that fails. */
export const setThreadFollow =
    (userId: string, threadId: string, following: boolean): AsyncAction =>
    async (dispatch, getState) => {
        const teamId = getThreadTeamId(getState(), threadId);
        const known = getStoredThread(getState(), threadId);
        const request = callServer(client => client.updateThreadFollowForUser(userId, teamId, threadId, following));
        const title = following ? 'threads.followThread' : 'threads.unfollowThread';
        const {error} = await dispatch(tellFailure(request, title));
        if (error) {
            return {error};
        }
        // Events may have changed the thread in the meantime, also with a later choice of the user.
        if (getStoredThread(getState(), threadId) === known) {
            dispatch(handleFollowChanged(threadId, teamId, following));
        }
        return {data: true};
    };

/** Reports the thread as read up to a time. The server answers with an event, which updates the counts. */
export const updateThreadRead =
    (userId: string, threadId: string, timestamp: number): AsyncAction =>
    async (dispatch, getState) => {
        const teamId = getThreadTeamId(getState(), threadId);
        const {error} = await dispatch(
            callServer(client => client.updateThreadReadForUser(userId, teamId, threadId, timestamp)),
        );
        return error ? {error} : {data: true};
    };

/**
 * Marks all stored replies as read, but none that arrive later, also if the clock of the device is wrong. Retries until
 * the server responds, or until the user marks a reply as unread or a new one arrives: the server also marks all replies
 * after the given time as unread.
 */
export const markThreadRead =
    (threadId: string): AsyncAction =>
    (dispatch, getState, {client}) => {
        const state = getState();
        const getLastReplyAt = () => getStoredThread(getState(), threadId, true)?.last_reply_at ?? 0;
        const getLine = () => getState().views.threads.lastViewedAt[threadId];
        const [lastReplyAt, line] = [getLastReplyAt(), getLine()];
        const isStillRead = () => getLastReplyAt() === lastReplyAt && getLine() === line;
        const time = Math.max(client.getEarliestTime(client.now()), lastReplyAt + 1);
        return dispatch(
            withRetry(updateThreadRead(getCurrentUserId(state), threadId, time), untilAnswered(isStillRead)),
        );
    };

/** Stores the time for the line above the new replies of a thread. The unread counts stay. */
export const updateThreadLastViewedAt = (
    threadId: string,
    lastViewedAt: number,
): ActionOf<'THREAD_LAST_VIEWED_AT'> => ({type: 'THREAD_LAST_VIEWED_AT', data: {threadId, lastViewedAt}});

/** Stores that the screen with the followed threads of the team is open. */
export const handleViewingGlobalThreadsScreen = (): Action => ({type: 'VIEWING_GLOBAL_THREADS_SCREEN'});
export const handleNotViewingGlobalThreadsScreen = (): Action => ({type: 'NOT_VIEWING_GLOBAL_THREADS_SCREEN'});

/** Stores that the screen with the followed threads lists only unread ones. */
export const handleViewingGlobalThreadsUnreads = (): Action => ({type: 'VIEWING_GLOBAL_THREADS_UNREADS'});
export const handleViewingGlobalThreadsAll = (): Action => ({type: 'VIEWING_GLOBAL_THREADS_ALL'});
