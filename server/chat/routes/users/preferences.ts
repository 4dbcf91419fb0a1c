/*
 * Reads, saves and deletes the preferences of one user, whose id comes from the path after the
 * check in editableUserFromPath.
 */
import {type Fields, type Routes, readRecords, sendOk, textField} from '../../http';
import {deletePreferences, savePreferences} from '../../rules/users/preferences';
import {editableUserFromPath} from './users';

/**
 * Copies just these three fields, so a user id inside a preference is dropped and can't redirect
 * the change to another account.
 */
const readPreference = (preference: Fields) => ({
    category: textField(preference, 'category'),
    name: textField(preference, 'name'),
    value: textField(preference, 'value'),
});

export const preferences: Routes = (api, chat) => {
    api.get('/users/:user_id/preferences', c => {
        const {id} = editableUserFromPath(chat, c);
        return c.json([...(chat.db.preferences.get(id)?.values() ?? [])]);
    });

    api.put('/users/:user_id/preferences', async c => {
        savePreferences(chat, editableUserFromPath(chat, c).id, (await readRecords(c)).map(readPreference));
        return sendOk(c);
    });

    api.post('/users/:user_id/preferences/delete', async c => {
        deletePreferences(chat, editableUserFromPath(chat, c).id, (await readRecords(c)).map(readPreference));
        return sendOk(c);
    });
};
