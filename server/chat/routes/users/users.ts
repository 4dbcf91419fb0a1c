/*
 * Finds users, changes accounts and lists sessions. Lookups go through findUsers or
 * getVisibleUsers with the signed-in user as viewer, and rows leave through createRecordMapper,
 * which is also given the viewer. Changes start at editableUserFromPath, which other route files
 * share, and reach updateAccount only as a patch of listed fields.
 */
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {notFound} from '../../errors';
import {
    type Ctx,
    type Fields,
    hasQueryFlag,
    paginate,
    type Routes,
    readRecord,
    readTexts,
    sendOk,
    textField,
    textMapField,
    userIdFromPath,
} from '../../http';
import {assertPermission} from '../../rules/permissions';
import {findUsers, getVisibleUsers} from '../../rules/users/find_users';
import {
    createRecordMapper,
    demoteToGuest,
    findUser,
    getUser,
    type UserPatch,
    updateAccount,
} from '../../rules/users/users';

const AUTOCOMPLETE_LIMIT = 25;

/** Returns the user in the path. Throws unless the signed-in user may edit that account. */
export function editableUserFromPath(chat: Chat, c: Ctx): UserRow {
    // Editing oneself needs no permission. The comparison uses the id of the row that was found,
    // not the text in the path.
    const editor = c.get('user');
    const user = getUser(chat, userIdFromPath(c));
    if (user.id !== editor.id) {
        assertPermission(chat, editor, 'edit_other_users');
    }
    return user;
}

/**
 * These two lists decide what a client can change. A key that is in neither, such as roles, is
 * dropped without an error, so adding a name here opens that field to everyone who may edit the
 * account.
 */
const TEXT_FIELDS = ['username', 'email', 'first_name', 'last_name', 'nickname', 'position', 'locale'] as const;
const MAP_FIELDS = ['timezone', 'notify_props'] as const;

/** Reads the fields that clients can change, and ignores others. Some clients send the whole user. */
function readPatch(body: Fields): UserPatch {
    // Keeps only the names that the body contains, so {nickname: 'Ida', roles: 'x'} becomes
    // {nickname: 'Ida'} and other fields are not part of the patch.
    const given = <T extends string>(names: readonly T[]) => names.filter(name => body[name] !== undefined);
    return Object.fromEntries([
        ...given(TEXT_FIELDS).map(name => [name, textField(body, name)]),
        ...given(MAP_FIELDS).map(name => [name, textMapField(body, name)]),
    ]);
}

/** Finding users, changing an account, and the sessions of a user. */
export const users: Routes = (api, chat) => {
    const toRecords = (c: Ctx, found: UserRow[]) => found.map(createRecordMapper(chat, c.get('user')));

    /** Answers with a user, or with 404 unless the signed-in user may see that one. */
    const sendUser = (c: Ctx, user: UserRow | undefined) => {
        // includes compares by identity, so the row must be the very object that getVisibleUsers
        // returns. A copy would always give 404. Hidden and unknown users get the same answer.
        if (!user || !getVisibleUsers(chat, c.get('user')).includes(user)) {
            throw notFound('user');
        }
        return c.json(createRecordMapper(chat, c.get('user'))(user));
    };

    const sendUsers = (c: Ctx, isWanted: (user: UserRow) => boolean) =>
        c.json(toRecords(c, getVisibleUsers(chat, c.get('user')).filter(isWanted)));

    api.get('/users', c => {
        const found = findUsers(chat, c.get('user'), {
            inTeam: c.req.query('in_team'),
            notInTeam: c.req.query('not_in_team'),
            inChannel: c.req.query('in_channel'),
            notInChannel: c.req.query('not_in_channel'),
            withoutTeam: ['1', 'true'].includes(c.req.query('without_team') ?? ''),
            groupConstrained: hasQueryFlag(c, 'group_constrained'),
            activeOnly: hasQueryFlag(c, 'active'),
        });
        return c.json(toRecords(c, paginate(c, found)));
    });

    // This route and the autocomplete one must be registered before /users/:user_id, or Hono would
    // take "known" for a user id.
    api.get('/users/known', c => c.json(getVisibleUsers(chat, c.get('user')).map(user => user.id)));

    api.get('/users/autocomplete', c => {
        // A missing limit, 0 or text that is no number falls back to 25, as Number gives NaN or 0
        // for them.
        const limit = Number(c.req.query('limit')) || AUTOCOMPLETE_LIMIT;
        const channel = c.req.query('in_channel');
        const find = (filter: {inChannel?: string; notInChannel?: string}) =>
            toRecords(
                c,
                findUsers(chat, c.get('user'), {
                    ...filter,
                    inTeam: c.req.query('in_team'),
                    term: c.req.query('name'),
                    activeOnly: true,
                }).slice(0, limit),
            );
        // Without in_channel, the first search isn't bound to a channel and out_of_channel is left
        // out.
        return c.json({
            users: find({inChannel: channel}),
            ...(channel && {out_of_channel: find({notInChannel: channel})}),
        });
    });

    api.post('/users/search', async c => {
        const body = await readRecord(c);
        // The flags count only as real booleans: the text "true" is ignored. Inactive users are
        // left out unless allow_inactive is exactly true.
        const found = findUsers(chat, c.get('user'), {
            term: textField(body, 'term'),
            inTeam: textField(body, 'team_id'),
            notInTeam: textField(body, 'not_in_team_id'),
            inChannel: textField(body, 'in_channel_id'),
            notInChannel: textField(body, 'not_in_channel_id'),
            withoutTeam: body.without_team === true,
            groupConstrained: body.group_constrained === true,
            activeOnly: body.allow_inactive !== true,
        });
        return c.json(toRecords(c, found.slice(0, Number(body.limit) || 100)));
    });

    api.post('/users/ids', async c => {
        const ids = new Set(await readTexts(c));
        const since = Number(c.req.query('since')) || 0;
        // The comparison is strict: with since=1000, a user updated at 1000 is left out and one
        // updated at 1001 is sent.
        return sendUsers(c, user => ids.has(user.id) && user.update_at > since);
    });

    api.post('/users/usernames', async c => {
        const names = new Set(await readTexts(c));
        return sendUsers(c, user => names.has(user.username));
    });

    api.post('/users/group_channels', async c => {
        const viewer = c.get('user');
        const members = (channelId: string) => findUsers(chat, viewer, {inChannel: channelId});
        // Repeated ids collapse, and channels without the viewer are dropped instead of failing
        // the request. For ['a', 'a', 'b'] with the viewer only in a, the answer has the single
        // key a.
        const own = [...new Set(await readTexts(c))].filter(id => chat.db.channelMembers.get(id)?.has(viewer.id));
        return c.json(Object.fromEntries(own.map(id => [id, toRecords(c, members(id))])));
    });

    api.get('/users/username/:username', c => sendUser(c, findUser(chat, 'username', c.req.param('username'))));
    api.get('/users/email/:email', c => sendUser(c, findUser(chat, 'email', c.req.param('email'))));
    api.get('/users/:user_id', c => sendUser(c, chat.db.users.get(userIdFromPath(c))));

    const updateFromBody = async (c: Ctx) => {
        const user = editableUserFromPath(chat, c);
        updateAccount(chat, user, readPatch(await readRecord(c)));
        // Maps the same row that updateAccount was given, so the answer shows the change only if
        // that function edits it in place.
        return c.json(createRecordMapper(chat, c.get('user'))(user));
    };
    api.put('/users/:user_id', updateFromBody);
    api.put('/users/:user_id/patch', updateFromBody);

    api.post('/users/:user_id/demote', c => {
        // Checked before the lookup, so a caller without the permission is refused whether or not
        // the user exists.
        assertPermission(chat, c.get('user'), 'demote_to_guest');
        demoteToGuest(chat, getUser(chat, userIdFromPath(c)));
        return sendOk(c);
    });

    api.get('/users/:user_id/sessions', c => {
        const {id} = editableUserFromPath(chat, c);
        const sessions = [...chat.db.sessions.values()].filter(session => session.user_id === id);
        // Takes out the tokens and notifiedIds and sends the rest. A new secret field on the
        // session row would go to clients unless it is named here too.
        return c.json(sessions.map(({token, csrf, notifiedIds, ...session}) => session));
    });

    api.put('/users/sessions/device', async c => {
        // Changes the session of this very request, so a client can set the device only for its
        // own sign-in.
        c.get('session').device_id = textField(await readRecord(c), 'device_id');
        return sendOk(c);
    });
};
