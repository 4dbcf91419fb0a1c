import {type AsyncAction, callServer, withRetry} from '@/actions/server_call';
import {untilAnswered} from '@/actions/until_answered';
import type {ActionOf} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {getThread as getStoredThread, getThreadTeamId} from '@/store/selectors/threads';
import {refreshThreads} from './load_threads';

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

/**
 * Reports the thread as read up to a time. The server answers with an event, which updates the counts. Pass the thread's
 * team if the store may lack the root post.
 */
export const updateThreadRead =
    (userId: string, threadId: string, timestamp: number, ofTeam?: string): AsyncAction =>
    async (dispatch, getState) => {
        const teamId = ofTeam ?? getThreadTeamId(getState(), threadId);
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
        const [userId, teamId] = [getCurrentUserId(state), getThreadTeamId(state, threadId)];
        let isFirst = true;
        const read = callServer(async ({getUserThread, updateThreadReadForUser}) => {
            // The user may have read later replies on another device meanwhile.
            const thread = isFirst ? undefined : await getUserThread(userId, teamId, threadId);
            isFirst = false;
            if (!thread || thread.last_viewed_at < time) {
                await updateThreadReadForUser(userId, teamId, threadId, time);
            }
            return true as const;
        });
        return dispatch(withRetry(read, untilAnswered(isStillRead)));
    };

/** Stores the time for the line above the new replies of a thread. The unread counts stay. */
export const updateThreadLastViewedAt = (
    threadId: string,
    lastViewedAt: number,
): ActionOf<'THREAD_LAST_VIEWED_AT'> => ({type: 'THREAD_LAST_VIEWED_AT', data: {threadId, lastViewedAt}});
