/*
 * Reads and changes the presence status and the custom status of users. The presence routes take
 * the user from the path, whereas the custom ones act on the signed-in user. Bodies are reduced to
 * text fields here, and the rules modules do the changes.
 */
import {General} from '@/model/general';
import {invalidParam} from '../../errors';
import {type Routes, readRecord, readTexts, sendOk, textField, userIdFromPath} from '../../http';
import {removeRecentCustomStatus, setCustomStatus, unsetCustomStatus} from '../../rules/users/custom_status';
import {getUsersForViewer} from '../../rules/users/find_users';
import {getStatus, getVisibleStatuses} from '../../rules/users/statuses';
import {chooseStatus} from '../../rules/users/users';
import {editableUserFromPath} from './users';

/**
 * Typed as string[] so that includes accepts whatever text a client sends.
 */
const STATUSES: string[] = [General.ONLINE, General.AWAY, General.DND, General.OFFLINE, General.OUT_OF_OFFICE];

/** Statuses such as "away", and custom statuses with an emoji and a text. */
export const statuses: Routes = (api, chat) => {
    api.post('/users/status/ids', async c => c.json(getVisibleStatuses(chat, c.get('user'), await readTexts(c))));
    api.get('/users/:user_id/status', c => {
        const id = userIdFromPath(c);
        // The result is not used, so this call can only matter by throwing, which keeps getStatus
        // from being reached.
        getUsersForViewer(chat, c.get('user'), [id]);
        return c.json(getStatus(chat, id));
    });

    api.put('/users/:user_id/status', async c => {
        const user = editableUserFromPath(chat, c);
        const status = textField(await readRecord(c), 'status');
        if (!STATUSES.includes(status)) {
            throw invalidParam('status');
        }
        chooseStatus(chat, user, status);
        // Answers with what getStatus reports after the change, not with an echo of the request.
        return c.json(getStatus(chat, user.id));
    });

    api.put('/users/me/status/custom', async c => {
        const body = await readRecord(c);
        const expiry = textField(body, 'expires_at');
        // An empty expiry adds no expires_at key at all, so setCustomStatus can tell it from a
        // given time.
        setCustomStatus(chat, c.get('user'), {
            emoji: textField(body, 'emoji'),
            text: textField(body, 'text'),
            duration: textField(body, 'duration'),
            ...(expiry && {expires_at: expiry}),
        });
        return sendOk(c);
    });

    api.delete('/users/me/status/custom', c => {
        unsetCustomStatus(chat, c.get('user'));
        return sendOk(c);
    });

    api.post('/users/me/status/custom/recent/delete', async c => {
        removeRecentCustomStatus(chat, c.get('user'), textField(await readRecord(c), 'text'));
        return sendOk(c);
    });
};
