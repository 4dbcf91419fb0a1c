import type {PreferenceRecord} from '@/model/settings/preferences';
import * as a from './answers';
import type {ClientCore} from './core';
import {path} from './path';

export const preferences = (api: ClientCore) => ({
    getMyPreferences: () => api.get(a.list(a.preference), path`/users/me/preferences`),
    savePreferences: (userId: string, changed: PreferenceRecord[]) =>
        api.put(a.done, path`/users/${userId}/preferences`, changed),
    deletePreferences: (userId: string, deleted: PreferenceRecord[]) =>
        api.post(a.done, path`/users/${userId}/preferences/delete`, deleted),
});
