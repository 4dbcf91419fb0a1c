import {type AsyncAction, callServer, tellFailure} from '@/actions/server_call';
import type {ActionOf} from '@/store/actions';
import {getThread as getStoredThread, getThreadTeamId} from '@/store/selectors/threads';

/**
 * Stores whether the user follows a thread. One that they no longer follow also counts as read. `setThreadFollow`
 * changes it on the server.
 */
export const handleFollowChanged = (
    id: string,
    team_id: string,
    following: boolean,
): ActionOf<'FOLLOW_CHANGED_THREAD'> => ({type: 'FOLLOW_CHANGED_THREAD', data: {id, team_id, following}});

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
