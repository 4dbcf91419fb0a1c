import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {notFound} from '../../errors';
import {
    type Ctx,
    done,
    type Fields,
    flag,
    paged,
    type Routes,
    readRecord,
    readTexts,
    text,
    textMap,
    userIdOf,
} from '../../http';
import {findUsers, usersVisibleTo} from '../../rules/users/find_users';
import {demand} from '../../rules/users/permissions';
import {asSeenBy, changeAccount, demoteToGuest, findUser, getUser, type UserPatch} from '../../rules/users/users';

const AUTOCOMPLETE_LIMIT = 25;

/** The account that the path names, when whoever asks may change it. */
export function editableUser(chat: Chat, c: Ctx): UserRow {
    const editor = c.get('user');
    const user = getUser(chat, userIdOf(c));
    if (user.id !== editor.id) {
        demand(chat, editor, 'edit_other_users');
    }
    return user;
}

const TEXTS = ['username', 'email', 'first_name', 'last_name', 'nickname', 'position', 'locale'] as const;
const MAPS = ['timezone', 'notify_props'] as const;

/** Clients may send the whole account back: what is not theirs to change is passed over. */
function readPatch(body: Fields): UserPatch {
    const given = <T extends string>(names: readonly T[]) => names.filter(name => body[name] !== undefined);
    return Object.fromEntries([
        ...given(TEXTS).map(name => [name, text(body, name)]),
        ...given(MAPS).map(name => [name, textMap(body, name)]),
    ]);
}

export const users: Routes = (api, chat) => {
    const seen = (c: Ctx, found: UserRow[]) => found.map(asSeenBy(chat, c.get('user')));

    /** One user, and only to whoever may know of it. */
    const one = (c: Ctx, user: UserRow | undefined) => {
        if (!user || !usersVisibleTo(chat, c.get('user')).includes(user)) {
            throw notFound('user');
        }
        return c.json(asSeenBy(chat, c.get('user'))(user));
    };

    const someOf = (c: Ctx, isWanted: (user: UserRow) => boolean) =>
        c.json(seen(c, usersVisibleTo(chat, c.get('user')).filter(isWanted)));

    api.get('/users', c => {
        const found = findUsers(chat, c.get('user'), {
            inTeam: c.req.query('in_team'),
            notInTeam: c.req.query('not_in_team'),
            inChannel: c.req.query('in_channel'),
            notInChannel: c.req.query('not_in_channel'),
            withoutTeam: ['1', 'true'].includes(c.req.query('without_team') ?? ''),
            groupConstrained: flag(c, 'group_constrained'),
            activeOnly: flag(c, 'active'),
        });
        return c.json(seen(c, paged(c, found)));
    });

    api.get('/users/known', c => c.json(usersVisibleTo(chat, c.get('user')).map(user => user.id)));

    api.get('/users/autocomplete', c => {
        const limit = Number(c.req.query('limit')) || AUTOCOMPLETE_LIMIT;
        const channel = c.req.query('in_channel');
        const find = (filter: {inChannel?: string; notInChannel?: string}) =>
            seen(
                c,
                findUsers(chat, c.get('user'), {
                    ...filter,
                    inTeam: c.req.query('in_team'),
                    term: c.req.query('name'),
                    activeOnly: true,
                }).slice(0, limit),
            );
        return c.json({
            users: find({inChannel: channel}),
            ...(channel && {out_of_channel: find({notInChannel: channel})}),
        });
    });

    api.post('/users/search', async c => {
        const body = await readRecord(c);
        const found = findUsers(chat, c.get('user'), {
            term: text(body, 'term'),
            inTeam: text(body, 'team_id'),
            notInTeam: text(body, 'not_in_team_id'),
            inChannel: text(body, 'in_channel_id'),
            notInChannel: text(body, 'not_in_channel_id'),
            withoutTeam: body.without_team === true,
            groupConstrained: body.group_constrained === true,
            activeOnly: body.allow_inactive !== true,
        });
        return c.json(seen(c, found.slice(0, Number(body.limit) || 100)));
    });

    api.post('/users/ids', async c => {
        const ids = new Set(await readTexts(c));
        const since = Number(c.req.query('since')) || 0;
        return someOf(c, user => ids.has(user.id) && user.update_at > since);
    });

    api.post('/users/usernames', async c => {
        const names = new Set(await readTexts(c));
        return someOf(c, user => names.has(user.username));
    });

    api.post('/users/group_channels', async c => {
        const viewer = c.get('user');
        const members = (channelId: string) => findUsers(chat, viewer, {inChannel: channelId});
        const own = (await readTexts(c)).filter(id => chat.db.channelMembers.get(id)?.has(viewer.id));
        return c.json(Object.fromEntries(own.map(id => [id, seen(c, members(id))])));
    });

    api.get('/users/username/:username', c => one(c, findUser(chat, 'username', c.req.param('username'))));
    api.get('/users/email/:email', c => one(c, findUser(chat, 'email', c.req.param('email'))));
    api.get('/users/:user_id', c => one(c, chat.db.users.get(userIdOf(c))));

    const change = async (c: Ctx) => {
        const user = editableUser(chat, c);
        changeAccount(chat, user, readPatch(await readRecord(c)));
        return c.json(asSeenBy(chat, c.get('user'))(user));
    };
    api.put('/users/:user_id', change);
    api.put('/users/:user_id/patch', change);

    api.post('/users/:user_id/demote', c => {
        demand(chat, c.get('user'), 'demote_to_guest');
        demoteToGuest(chat, getUser(chat, userIdOf(c)));
        return done(c);
    });

    api.get('/users/:user_id/sessions', c => {
        const {id} = editableUser(chat, c);
        const sessions = [...chat.db.sessions.values()].filter(session => session.user_id === id);
        return c.json(sessions.map(({token, csrf, notifiedChannels, ...session}) => session));
    });

    api.put('/users/sessions/device', async c => {
        c.get('session').device_id = text(await readRecord(c), 'device_id');
        return done(c);
    });
};
