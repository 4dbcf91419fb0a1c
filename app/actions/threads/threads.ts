import {receivedPosts} from '@/actions/posts/post_records';
import {type ActionResult, type AsyncAction, callServer, withRetry} from '@/actions/server_call';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import type {Participant, PostRecord} from '@/model/posts/types';
import type {StoredThread, UserThreadList, UserThreadRecord} from '@/model/threads';
import type {UserRecord} from '@/model/users/types';
import {ViewTypes} from '@/model/views';
import {type Action, type ActionOf, batchActions} from '@/store/actions';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getAllPosts, getPost} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getThread as getStoredThread, getThreadsInTeam, getThreadTeamId} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import type {RetryPolicy} from '@/utils/retry';

/** Some answers name the participants by no more than their ids. */
const isWhole = (user: Participant): user is UserRecord => user.username !== undefined;

/** What threads bring along, which the store keeps apart from them. */
function usersAndPostsOf(state: GlobalState, threads: UserThreadRecord[]): Action[] {
    const participants = threads.flatMap(thread => thread.participants ?? []).filter(isWhole);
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

/** Where threads change all the time, the user sees them before an answer has caught up with that. */
const MOST_TRIES = 3;

interface ThreadsWanted {
    /** The thread that the page ends before, or begins after. */
    before?: string;
    after?: string;
    perPage?: number;
    deleted?: boolean;
    /** Leaves out those that the user has read. */
    unread?: boolean;
    since?: number;
}

/** The threads that the user follows in a team, the last answered first. */
export const getThreads =
    (userId: string, teamId: string, wanted: ThreadsWanted = {}): AsyncAction<UserThreadList> =>
    async (dispatch, getState) => {
        const {
            before = '',
            after = '',
            perPage = ViewTypes.CRT_CHUNK_SIZE,
            deleted = false,
            unread = true,
            since = 0,
        } = wanted;
        const ask = callServer(client =>
            client.getUserThreads(userId, teamId, before, after, perPage, true, deleted, unread, since),
        );
        let result: ActionResult<UserThreadList>;
        let isOutdated: boolean;
        let tries = 0;
        do {
            const known = getState().entities.threads;
            result = await dispatch(ask);
            // The answer may not know what changed here while it was on its way.
            isOutdated = getState().entities.threads !== known;
            tries += 1;
        } while (result.data && isOutdated && tries < MOST_TRIES);
        if (result.data) {
            const threads = result.data.threads.map(thread => ({...thread, is_following: true}));
            // Of a part of the threads, nobody can tell which of the others are no longer followed.
            const removeOldThreads = !before && !after && perPage >= ViewTypes.CRT_CHUNK_SIZE && !since && !unread;
            dispatch(
                batchActions([
                    {type: 'RECEIVED_THREADS', data: {...result.data, threads, team_id: teamId, removeOldThreads}},
                    ...usersAndPostsOf(getState(), threads),
                ]),
            );
            const ids = threads.flatMap(thread => thread.participants ?? []).map(({id}) => id);
            dispatch(getMissingProfilesByIds([...new Set(ids)]));
            if (isOutdated) {
                dispatch(withRetry(getThreads(userId, teamId, wanted)));
            }
        }
        return result;
    };

/** Where replies are read apart: which threads the user follows goes with the channels that the user is in. */
export const refreshThreads =
    (retryPolicy?: RetryPolicy): Thunk =>
    (dispatch, getState) => {
        const state = getState();
        if (isCollapsedThreadsEnabled(state)) {
            const threads = getThreads(getCurrentUserId(state), getCurrentTeamId(state), {unread: false});
            dispatch(withRetry(threads, retryPolicy));
        }
    };

/** The thread as it is counted. What the last load left out may have changed unnoticed before it. */
export const getCountedThread = (state: GlobalState, teamId: string, threadId: string): StoredThread | null =>
    getThreadsInTeam(state)[teamId]?.includes(threadId) ? getStoredThread(state, threadId) : null;

interface ReadChange {
    lastViewedAt: number;
    prevUnreadMentions: number;
    newUnreadMentions: number;
    prevUnreadReplies: number;
    newUnreadReplies: number;
}

export const handleReadChanged = (
    id: string,
    teamId: string,
    channelId: string,
    change: ReadChange,
): ActionOf<'READ_CHANGED_THREAD'> => ({type: 'READ_CHANGED_THREAD', data: {id, teamId, channelId, ...change}});

export const handleFollowChanged = (
    id: string,
    team_id: string,
    following: boolean,
): ActionOf<'FOLLOW_CHANGED_THREAD'> => ({type: 'FOLLOW_CHANGED_THREAD', data: {id, team_id, following}});

/** Whether the root was deleted before the store had it, and after what is told of its thread. */
function isOver(state: GlobalState, {id, post}: UserThreadRecord): boolean {
    const end = getAllPosts(state).get(id);
    return end !== undefined && !end.id && end.update_at >= post.update_at;
}

/** Takes in a thread that the user follows, whose counts may have changed. Those of conversations come without a team. */
export const handleThreadArrived =
    (arrived: UserThreadRecord, ofTeam: string): AsyncAction<UserThreadRecord> =>
    async (dispatch, getState) => {
        const state = getState();
        if (isOver(state, arrived)) {
            return {data: arrived};
        }
        const teamId = ofTeam || getCurrentTeamId(state);
        const thread = {...arrived, is_following: true};
        const counted = getCountedThread(state, teamId, thread.id);
        dispatch(
            batchActions([
                ...usersAndPostsOf(state, [thread]),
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
            // The counts may have had some of it in them already.
            dispatch(refreshThreads());
        }
        return {data: thread};
    };

export const getThread =
    (userId: string, teamId: string, threadId: string, extended = false): AsyncAction<UserThreadRecord> =>
    async (dispatch, getState) => {
        const known = getStoredThread(getState(), threadId, true);
        const result = await dispatch(callServer(client => client.getUserThread(userId, teamId, threadId, extended)));
        if (!result.data) {
            return result;
        }
        // The answer may not know what became of the thread while it was on its way.
        return getStoredThread(getState(), threadId, true) === known
            ? dispatch(handleThreadArrived(result.data, teamId))
            : dispatch(getThread(userId, teamId, threadId, extended));
    };

export const handleAllMarkedRead = (teamId: string): ActionOf<'ALL_TEAM_THREADS_READ'> => ({
    type: 'ALL_TEAM_THREADS_READ',
    data: {team_id: teamId},
});

export const markAllThreadsInTeamRead =
    (userId: string, teamId: string): AsyncAction =>
    async dispatch => {
        const {error} = await dispatch(callServer(client => client.updateThreadsReadForUser(userId, teamId)));
        if (error) {
            return {error};
        }
        dispatch(handleAllMarkedRead(teamId));
        return {data: true};
    };

export const setThreadFollow =
    (userId: string, threadId: string, following: boolean): AsyncAction =>
    async (dispatch, getState, {tell}) => {
        const teamId = getThreadTeamId(getState(), threadId);
        const known = getStoredThread(getState(), threadId);
        const {error} = await dispatch(
            callServer(client => client.updateThreadFollowForUser(userId, teamId, threadId, following)),
        );
        if (error) {
            tell({text: 'mobile.failed_network_action.title', error});
            return {error};
        }
        // An event may have told already, and another one of what the user has chosen since.
        if (getStoredThread(getState(), threadId) === known) {
            dispatch(handleFollowChanged(threadId, teamId, following));
        }
        return {data: true};
    };

/** Tells the server up to when the thread was read; its event then brings the counts. */
export const updateThreadRead =
    (userId: string, threadId: string, timestamp: number): AsyncAction =>
    async (dispatch, getState) => {
        const teamId = getThreadTeamId(getState(), threadId);
        const {error} = await dispatch(
            callServer(client => client.updateThreadReadForUser(userId, teamId, threadId, timestamp)),
        );
        return error ? {error} : {data: true};
    };

/** Marks all replies as read. The device's clock may be behind that of the server, which tells when they were written. */
export const markThreadRead =
    (threadId: string): AsyncAction =>
    (dispatch, getState) => {
        const state = getState();
        const {last_reply_at = 0} = getStoredThread(state, threadId, true) ?? {};
        return dispatch(updateThreadRead(getCurrentUserId(state), threadId, Math.max(Date.now(), last_reply_at + 1)));
    };

export const updateThreadLastViewedAt = (
    threadId: string,
    lastViewedAt: number,
): ActionOf<'THREAD_LAST_VIEWED_AT'> => ({type: 'THREAD_LAST_VIEWED_AT', data: {threadId, lastViewedAt}});

export const handleViewingGlobalThreadsScreen = (): Action => ({type: 'VIEWING_GLOBAL_THREADS_SCREEN'});
export const handleNotViewingGlobalThreadsScreen = (): Action => ({type: 'NOT_VIEWING_GLOBAL_THREADS_SCREEN'});
export const handleViewingGlobalThreadsUnreads = (): Action => ({type: 'VIEWING_GLOBAL_THREADS_UNREADS'});
export const handleViewingGlobalThreadsAll = (): Action => ({type: 'VIEWING_GLOBAL_THREADS_ALL'});
