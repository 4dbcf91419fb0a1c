import {isMinimumServerVersion} from '../utils/version';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';
import {noData, threadListShape, threadShape} from './response_shapes';

export interface ThreadPageOptions {
    /** The id of a thread. Returns those with an older last reply. */
    before?: string;
    /** The id of a thread. Returns those with a newer last reply. */
    after?: string;
    perPage?: number;
    /** Whether the participants come with their profiles. */
    extended?: boolean;
    /** Deleted threads, too. */
    deleted?: boolean;
    /** Unread threads only. */
    unread?: boolean;
    /** Only threads that changed after this time. */
    since?: number;
}

/**
 * Operations that load the threads a user follows, follow or unfollow a thread, and mark all of them as read, or one up
 * to a time. `getPostThread` in `posts.ts` loads the posts of a thread.
 */
export const ThreadsMixin = (api: ClientCore) => ({
    getUserThreads: (
        userId: string,
        teamId: string,
        {
            before = '',
            after = '',
            perPage = PER_PAGE_DEFAULT,
            extended = false,
            deleted = false,
            unread = false,
            since = 0,
        }: ThreadPageOptions = {},
    ) =>
        api.get(threadListShape, path`/users/${userId}/teams/${teamId}/threads`, {
            before,
            after,
            [isMinimumServerVersion(api.serverVersion, 6, 0) ? 'per_page' : 'pageSize']: perPage,
            extended,
            deleted,
            unread,
            since,
        }),
    getUserThread: (userId: string, teamId: string, threadId: string, extended = false) =>
        api.get(threadShape, path`/users/${userId}/teams/${teamId}/threads/${threadId}`, {extended}),
    updateThreadsReadForUser: (userId: string, teamId: string) =>
        api.put(noData, path`/users/${userId}/teams/${teamId}/threads/read`),
    updateThreadReadForUser: (userId: string, teamId: string, threadId: string, time: number) =>
        api.put(noData, path`/users/${userId}/teams/${teamId}/threads/${threadId}/read/${time}`),
    updateThreadFollowForUser: (userId: string, teamId: string, threadId: string, following: boolean) =>
        api[following ? 'put' : 'delete'](noData, path`/users/${userId}/teams/${teamId}/threads/${threadId}/following`),
});
