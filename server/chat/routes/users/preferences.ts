import {done, type Fields, type Routes, readRecords, text} from '../../http';
import {deletePreferences, savePreferences} from '../../rules/users/preferences';
import {editableUser} from './users';

const readPreference = (preference: Fields) => ({
    category: text(preference, 'category'),
    name: text(preference, 'name'),
    value: text(preference, 'value'),
});

export const preferences: Routes = (api, chat) => {
    api.get('/users/:user_id/preferences', c => {
        const {id} = editableUser(chat, c);
        return c.json([...(chat.db.preferences.get(id)?.values() ?? [])]);
    });

    api.put('/users/:user_id/preferences', async c => {
        savePreferences(chat, editableUser(chat, c).id, (await readRecords(c)).map(readPreference));
        return done(c);
    });

    api.post('/users/:user_id/preferences/delete', async c => {
        deletePreferences(chat, editableUser(chat, c).id, (await readRecords(c)).map(readPreference));
        return done(c);
    });
};
