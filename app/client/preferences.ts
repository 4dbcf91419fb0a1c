/*
 * Loads, saves and deletes the preferences of a user. Loading is for the logged-in user, but
 * changes take a user id. Deleting is a POST with the records in the body.
 */
import type {PreferenceRecord} from '@/model/settings/preferences';
import type {ClientCore} from './core';
import {path} from './path';
import {noData, preferenceShape} from './response_shapes';
import {list} from './shape';

export const PreferencesMixin = (api: ClientCore) => ({
    getMyPreferences: () => api.get(list(preferenceShape), path`/users/me/preferences`),
    savePreferences: (userId: string, changed: PreferenceRecord[]) =>
        api.put(noData, path`/users/${userId}/preferences`, changed),
    deletePreferences: (userId: string, deleted: PreferenceRecord[]) =>
        api.post(noData, path`/users/${userId}/preferences/delete`, deleted),
});
