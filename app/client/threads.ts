import {isMinimumServerVersion} from '../utils/version';
import * as a from './answers';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';

export const threads = (api: ClientCore) => ({
    getUserThreads: (
        userId: string,
        teamId: string,
        before = '',
        after = '',
        pageSize = PER_PAGE_DEFAULT,
        extended = false,
        deleted = false,
        unread = false,
        since = 0,
    ) =>
        api.get(a.threads, path`/users/${userId}/teams/${teamId}/threads`, {
            before,
            after,
            [isMinimumServerVersion(api.serverVersion, 6, 0) ? 'per_page' : 'pageSize']: pageSize,
            extended,
            deleted,
            unread,
            since,
        }),
    getUserThread: (userId: string, teamId: string, threadId: string, extended = false) =>
        api.get(a.thread, path`/users/${userId}/teams/${teamId}/threads/${threadId}`, {extended}),
    updateThreadsReadForUser: (userId: string, teamId: string) =>
        api.put(a.done, path`/users/${userId}/teams/${teamId}/threads/read`),
    updateThreadReadForUser: (userId: string, teamId: string, threadId: string, time: number) =>
        api.put(a.done, path`/users/${userId}/teams/${teamId}/threads/${threadId}/read/${time}`),
    updateThreadFollowForUser: (userId: string, teamId: string, threadId: string, following: boolean) =>
        api[following ? 'put' : 'delete'](a.done, path`/users/${userId}/teams/${teamId}/threads/${threadId}/following`),
});
