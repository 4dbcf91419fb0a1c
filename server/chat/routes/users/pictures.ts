/*
 * Serves stored pictures, and draws initials where a user has none. Reading a user's picture looks
 * up the row by the path, while changing it goes through editableUserFromPath and setPicture. Team
 * icons have no drawn fallback and answer 404 instead.
 */
import {notFound} from '../../errors';
import {type Ctx, getPicture, type Routes, readForm, sendOk, sendStored, userIdFromPath} from '../../http';
import {shrinkProfilePicture} from '../../images';
import {drawInitials} from '../../initials';
import {getUser, setPicture} from '../../rules/users/users';
import {teamFromPath} from '../teams';
import {editableUserFromPath} from './users';

/** The server's logo, for the login screen. */
export const publicPictures: Routes = (api, {db}) => {
    api.get('/brand/image', async c => sendStored(c, await drawInitials('brand', db.config.SiteName ?? ''), 0));
};

/** The pictures of users and the icons of teams. */
export const pictures: Routes = (api, chat) => {
    const sendDefaultPicture = async (c: Ctx) => {
        const {id, username, first_name, last_name, create_at = 0} = getUser(chat, userIdFromPath(c));
        // A last name counts only together with a first name. A user with just a last name gets
        // the initials of the username.
        const names = first_name ? [first_name, last_name] : [username];
        return sendStored(c, await drawInitials(id, ...names), create_at);
    };

    api.get('/users/:user_id/image/default', sendDefaultPicture);

    api.get('/users/:user_id/image', c => {
        const {picture, last_picture_update = 0} = getUser(chat, userIdFromPath(c));
        return picture ? sendStored(c, picture, last_picture_update) : sendDefaultPicture(c);
    });

    api.post('/users/:user_id/image', async c => {
        const picture = await getPicture(await readForm(c, chat));
        // Arguments are evaluated from left to right, so a caller who may not edit the account is
        // refused before any work goes into shrinking the picture.
        setPicture(chat, editableUserFromPath(chat, c), await shrinkProfilePicture(picture));
        return sendOk(c);
    });

    api.delete('/users/:user_id/image', c => {
        setPicture(chat, editableUserFromPath(chat, c), undefined);
        return sendOk(c);
    });

    api.get('/teams/:team_id/image', c => {
        const {icon, last_team_icon_update = 0} = teamFromPath(chat, c);
        if (!icon) {
            throw notFound('team_icon');
        }
        return sendStored(c, icon, last_team_icon_update);
    });
};
