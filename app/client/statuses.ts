import type {UserCustomStatus, UserStatusRecord} from '@/model/users/types';
import type {Acknowledgement, ClientCore} from './core';
import {path} from './path';

export const statuses = (api: ClientCore) => ({
    getStatusesByIds: (userIds: string[]) => api.post<UserStatusRecord[]>(path`/users/status/ids`, userIds),
    getStatus: (userId: string) => api.get<UserStatusRecord>(path`/users/${userId}/status`),
    updateStatus: (status: UserStatusRecord) => api.put<Acknowledgement>(path`/users/${status.user_id}/status`, status),
    updateCustomStatus: (status: UserCustomStatus) => api.put<Acknowledgement>(path`/users/me/status/custom`, status),
    unsetCustomStatus: () => api.delete<Acknowledgement>(path`/users/me/status/custom`),
    removeRecentCustomStatus: (status: UserCustomStatus) =>
        api.post<Acknowledgement>(path`/users/me/status/custom/recent/delete`, status),
});
