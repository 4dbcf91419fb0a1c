import type {UserThreadList, UserThreadRecord} from '@/model/threads';
import {isMinimumServerVersion} from '../utils/version';
import {PER_PAGE_DEFAULT} from './constants';
import type {Acknowledgement, ClientCore} from './core';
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
        api.get<UserThreadList>(path`/users/${userId}/teams/${teamId}/threads`, {
            before,
            after,
            [isMinimumServerVersion(api.serverVersion, 6, 0) ? 'per_page' : 'pageSize']: pageSize,
            extended,
            deleted,
            unread,
            since,
        }),
    getUserThread: (userId: string, teamId: string, threadId: string, extended = false) =>
        api.get<UserThreadRecord>(path`/users/${userId}/teams/${teamId}/threads/${threadId}`, {extended}),
    updateThreadsReadForUser: (userId: string, teamId: string) =>
        api.put<Acknowledgement>(path`/users/${userId}/teams/${teamId}/threads/read`),
    updateThreadReadForUser: (userId: string, teamId: string, threadId: string, time: number) =>
        api.put<Acknowledgement>(path`/users/${userId}/teams/${teamId}/threads/${threadId}/read/${time}`),
    updateThreadFollowForUser: (userId: string, teamId: string, threadId: string, following: boolean) =>
        api[following ? 'put' : 'delete']<Acknowledgement>(
            path`/users/${userId}/teams/${teamId}/threads/${threadId}/following`,
        ),
});
