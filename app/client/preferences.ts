import type {PreferenceRecord} from '@/model/settings/preferences';
import type {Acknowledgement, ClientCore} from './core';
import {path} from './path';

export const preferences = (api: ClientCore) => ({
    getMyPreferences: () => api.get<PreferenceRecord[]>(path`/users/me/preferences`),
    savePreferences: (userId: string, changed: PreferenceRecord[]) =>
        api.put<Acknowledgement>(path`/users/${userId}/preferences`, changed),
    deletePreferences: (userId: string, deleted: PreferenceRecord[]) =>
        api.post<Acknowledgement>(path`/users/${userId}/preferences/delete`, deleted),
});
