/*
 * Reads and changes the online status and the custom status of users through the client's request
 * methods. Answers with statuses go through `statusShape`, while changes expect no data back.
 */
import type {UserCustomStatus, UserStatusRecord} from '@/model/users/types';
import type {ClientCore} from './core';
import {path} from './path';
import {noData, statusShape} from './response_shapes';
import {list} from './shape';

/** Operations for the online status and the custom status of users. */
export const StatusesMixin = (api: ClientCore) => ({
    // The body is the bare array of ids. Invalid statuses are skipped, so the result can be
    // shorter than `userIds`.
    getStatusesByIds: (userIds: string[]) => api.post(list(statusShape), path`/users/status/ids`, userIds),
    getStatus: (userId: string) => api.get(statusShape, path`/users/${userId}/status`),
    // The status names its own user, whose id fills the URL.
    updateStatus: (status: UserStatusRecord) => api.put(noData, path`/users/${status.user_id}/status`, status),
    updateCustomStatus: (status: UserCustomStatus) => api.put(noData, path`/users/me/status/custom`, status),
    unsetCustomStatus: () => api.delete(noData, path`/users/me/status/custom`),
    removeRecentCustomStatus: (status: UserCustomStatus) =>
        api.post(noData, path`/users/me/status/custom/recent/delete`, status),
});
