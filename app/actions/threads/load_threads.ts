import {type Load, startLoad} from '@/actions/loads';
import {clearReadThreadNotifications} from '@/actions/notifications/clear_notifications';
import {receivedPosts} from '@/actions/posts/action_creators';
import {type ActionResult, type AsyncAction, callServer, withRetry} from '@/actions/server_call';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import type {ThreadPageOptions} from '@/client/threads';
import {General} from '@/model/general';
import type {Participant, PostRecord} from '@/model/posts/types';
import type {StoredThread, UserThreadList, UserThreadRecord} from '@/model/threads';
import type {UserRecord} from '@/model/users/types';
import {ViewTypes} from '@/model/views';
import {type Action, batchActions} from '@/store/actions';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getPost} from '@/store/selectors/posts/posts';
import {getPostUserIds} from '@/store/selectors/posts/related_data';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getMyTeams} from '@/store/selectors/teams';
import {
    getThread as getStoredThread,
    getTeamThreadCounts,
    getThreadsInTeam,
    getViewingGlobalThreadsUnread,
} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {byId, merge} from '@/utils/records';
import type {RetryPolicy} from '@/utils/retry';
import {handleFollowChanged} from './follow_thread';

/** Some answers have only the ids of the participants. */
const hasProfile = (user: Participant): user is UserRecord => user.username !== undefined;

/** Stores the participants and root posts of threads. */
export function storeUsersAndPosts(state: GlobalState, threads: UserThreadRecord[]): Action[] {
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

const countMentions = (threads: StoredThread[]): number =>
    threads.reduce((sum, {unread_mentions = 0}) => sum + unread_mentions, 0);

const getLoadedThreads = (state: GlobalState, teamId: string): UserThreadRecord[] =>
    (getThreadsInTeam(state)[teamId] ?? []).map(id => getStoredThread(state, id)).filter(isLoaded);

/** Returns the team's stored threads except the given ones. */
function getOtherThreads(state: GlobalState, teamId: string, threads: UserThreadRecord[]): UserThreadRecord[] {
    const ids = new Set(threads.map(byId));
    return getLoadedThreads(state, teamId).filter(({id}) => !ids.has(id));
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
            // If the page has all followed threads, the user has unfollowed the others, perhaps on another device. Threads
            // without replies are never listed.
            const hasAll = removeOldThreads && !isStale && threads.length >= result.data.total;
            const unfollowed = (hasAll ? getOtherThreads(getState(), teamId, threads) : [])
                .filter(({is_following, reply_count}) => is_following && reply_count)
                .map(({id}) => handleFollowChanged(id, teamId, false));
            // If the page has all unread threads, the user has read the others, perhaps on another device.
            const hasAllUnread = isFirstPage && unread && threads.length >= result.data.total_unread_threads;
            const read = (hasAllUnread ? getOtherThreads(getState(), teamId, threads) : []).map(thread =>
                merge(thread, {unread_replies: 0, unread_mentions: 0}),
            );
            const data = {...result.data, threads: [...threads, ...read], team_id: teamId, removeOldThreads};
            dispatch(
                batchActions([
                    ...unfollowed,
                    {type: 'RECEIVED_THREADS', data},
                    ...storeUsersAndPosts(getState(), threads),
                ]),
            );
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

/** Runs `refreshThreads`, but only once or twice if many events ask for it in a burst. */
export const followedThreads: Load = {
    key: 'followed threads',
    run: async dispatch => {
        await dispatch(refreshThreads());
        return {data: true};
    },
};

/**
 * Loads the newest unread threads of a team that is not open, and more until all mentions are found, because the app's
 * badge counts these. There can be thousands of other threads.
 */
const loadUnreadThreads =
    (teamId: string, retryPolicy?: RetryPolicy): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        const found: UserThreadRecord[] = [];
        let perPage: number = ViewTypes.CRT_CHUNK_SIZE;
        let before: string | undefined = '';
        while (before !== undefined) {
            const {data}: ActionResult<UserThreadList> = await dispatch(
                withRetry(getThreads(userId, teamId, {before, perPage}), retryPolicy),
            );
            found.push(...(data?.threads ?? []));
            if (data && countMentions(found) >= data.total_unread_mentions) {
                // The user has read the mentions in the others, perhaps on another device.
                const threads = getOtherThreads(getState(), teamId, found).map(thread =>
                    merge(thread, {unread_mentions: 0}),
                );
                dispatch({type: 'RECEIVED_THREADS', data: {...data, threads, team_id: teamId}});
                return;
            }
            // Only a full page can have a next one.
            before = data?.threads[perPage - 1]?.id;
            perPage = General.PAGE_SIZE_MAXIMUM;
        }
    };

/** Loads the unread threads of a team after the user has opened another one, if the badge would lack some of them. */
export const completeUnreadThreads =
    (teamId: string): Thunk =>
    (dispatch, getState) => {
        const state = getState();
        const stored = getLoadedThreads(state, teamId);
        const {total_unread_threads = 0, total_unread_mentions = 0} = getTeamThreadCounts(state, teamId) ?? {};
        const isComplete =
            countMentions(stored) === total_unread_mentions &&
            (!total_unread_threads || stored.some(({unread_replies}) => unread_replies));
        if (isCollapsedThreadsEnabled(state) && teamId !== getCurrentTeamId(state) && !isComplete) {
            dispatch(loadUnreadThreads(teamId));
        }
    };

/**
 * Loads the followed threads of the current team again, and then the unread ones of the other teams, one team after
 * another.
 */
export const refreshThreadsOfAllTeams =
    (retryPolicy?: RetryPolicy): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const state = getState();
        await dispatch(refreshThreads(retryPolicy));
        const others = getMyTeams(state).filter(({id}) => id !== getCurrentTeamId(state));
        for (const {id} of isCollapsedThreadsEnabled(state) ? others : []) {
            await dispatch(loadUnreadThreads(id, retryPolicy));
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
