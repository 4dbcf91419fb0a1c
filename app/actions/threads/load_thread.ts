import {type AsyncAction, callServer} from '@/actions/server_call';
import type {StoredThread, UserThreadRecord} from '@/model/threads';
import {batchActions} from '@/store/actions';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getAllPosts} from '@/store/selectors/posts/posts';
import {getThread as getStoredThread, getThreadsInTeam} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import {recountThreads, storeUsersAndPosts} from './load_threads';
import {handleReadChanged} from './read_thread';

/**
 * Returns the team whose counts change with a thread. The threads of direct and group channels belong to all teams, and
 * count in the current one.
 */
export const getCountingTeamId = (state: GlobalState, channelId: string, teamId = ''): string =>
    teamId && getAllChannels(state)[channelId]?.team_id !== '' ? teamId : getCurrentTeamId(state);

/** Returns a thread if it is included in the unread counts of the team, and null otherwise. */
export const getCountedThread = (state: GlobalState, teamId: string, threadId: string): StoredThread | null =>
    getThreadsInTeam(state)[teamId]?.includes(threadId) ? getStoredThread(state, threadId) : null;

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
