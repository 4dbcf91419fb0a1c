import type {UserCustomStatus, UserStatusRecord} from '@/model/users/types';
import * as a from './answers';
import type {ClientCore} from './core';
import {path} from './path';

export const statuses = (api: ClientCore) => ({
    getStatusesByIds: (userIds: string[]) => api.post(a.list(a.status), path`/users/status/ids`, userIds),
    getStatus: (userId: string) => api.get(a.status, path`/users/${userId}/status`),
    updateStatus: (status: UserStatusRecord) => api.put(a.done, path`/users/${status.user_id}/status`, status),
    updateCustomStatus: (status: UserCustomStatus) => api.put(a.done, path`/users/me/status/custom`, status),
    unsetCustomStatus: () => api.delete(a.done, path`/users/me/status/custom`),
    removeRecentCustomStatus: (status: UserCustomStatus) =>
        api.post(a.done, path`/users/me/status/custom/recent/delete`, status),
});
