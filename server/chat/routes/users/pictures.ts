import {notFound} from '../../errors';
import {type Ctx, done, type Routes, readPicture, sendStored, userIdOf} from '../../http';
import {initialsPicture} from '../../initials';
import {setTeamIcon} from '../../rules/teams';
import {demand} from '../../rules/users/permissions';
import {getUser, setPicture} from '../../rules/users/users';
import {teamOf} from '../teams';
import {editableUser} from './users';

export const openPictures: Routes = (api, {db}) => {
    api.get('/brand/image', async c => sendStored(c, await initialsPicture('brand', db.config.SiteName ?? ''), 0));
};

export const pictures: Routes = (api, chat) => {
    const defaultPicture = async (c: Ctx) => {
        const {id, username, first_name, last_name, create_at = 0} = getUser(chat, userIdOf(c));
        const names = first_name ? [first_name, last_name] : [username];
        return sendStored(c, await initialsPicture(id, ...names), create_at);
    };

    api.get('/users/:user_id/image/default', defaultPicture);

    api.get('/users/:user_id/image', c => {
        const {picture, last_picture_update = 0} = getUser(chat, userIdOf(c));
        return picture ? sendStored(c, picture, last_picture_update) : defaultPicture(c);
    });

    api.post('/users/:user_id/image', async c => {
        setPicture(chat, editableUser(chat, c), await readPicture(c, chat));
        return done(c);
    });

    api.delete('/users/:user_id/image', c => {
        setPicture(chat, editableUser(chat, c), undefined);
        return done(c);
    });

    const managedTeam = (c: Ctx) => {
        const team = teamOf(chat, c);
        demand(chat, c.get('user'), 'manage_team', {teamId: team.id});
        return team;
    };

    api.get('/teams/:team_id/image', c => {
        const {icon, last_team_icon_update = 0} = teamOf(chat, c);
        if (!icon) {
            throw notFound('team_icon');
        }
        return sendStored(c, icon, last_team_icon_update);
    });

    api.post('/teams/:team_id/image', async c => {
        setTeamIcon(chat, managedTeam(c), await readPicture(c, chat));
        return done(c);
    });

    api.delete('/teams/:team_id/image', c => {
        setTeamIcon(chat, managedTeam(c), undefined);
        return done(c);
    });
};
