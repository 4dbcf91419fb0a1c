/*
 * Checks that the server refuses requests with the expected status and error id. One server is
 * started and seeded for the whole table, and the ids created there are stored under short names
 * that the rows use as placeholders. For each row, a new session is created for its user, a real
 * HTTP request is sent and the answer is compared. The rows share the same data, so a request that
 * wrongly succeeds can also upset later rows.
 */
import {afterAll, beforeAll, expect, test} from 'vitest';
import {byName} from '../by_name';
import {archiveChannel} from '../rules/channels/channels';
import {createPost} from '../rules/posts/posts';
import {createSession} from '../rules/users/sessions';
import {type ChatServer, startChatServer} from '../server';

let server: ChatServer;
/** The ids for the placeholders in the paths and bodies below, such as "<planning>". */
const ids: Record<string, string> = {};

beforeAll(async () => {
    server = await startChatServer();
    const {user, channel} = byName(server.chat);
    // Calls createPost directly, so seeding needs neither a session nor a request. The returned id
    // goes into ids.
    const postMessage = (author: string, channelName: string, message: string, root_id = '') =>
        createPost(server.chat, user(author), {channel_id: channel(channelName).id, message, root_id}).id;
    for (const name of ['ada', 'ben', 'cleo', 'gil']) {
        ids[name] = user(name).id;
    }
    for (const name of ['planning', 'budget', 'books', 'town-square']) {
        ids[name] = channel(name).id;
    }
    // Users, channels, teams and posts share one flat set of names, so a team named like a channel
    // would overwrite that channel's id. The rows rely on teams named alpha and beta.
    for (const team of server.chat.db.teams.values()) {
        ids[team.name] = team.id;
    }
    // The reply needs the id of the first post, so the order matters. Together they serve two rows
    // on bad roots: answering <reply> uses a root that is itself a reply, and answering <post>
    // from budget uses a root in another channel.
    ids.post = postMessage('ben', 'planning', 'Hello');
    ids.reply = postMessage('ben', 'planning', 'Hello again', ids.post);
    // Written by ben in budget, a channel whose posts cleo is refused, so that reading this one
    // post by its id can be tested too.
    ids.secret = postMessage('ben', 'budget', 'Hush');
    // The rows that post to, delete or patch books expect the errors for an archived channel. The
    // restore row uses planning instead, which fails because that channel is not archived.
    archiveChannel(server.chat, user('ada'), channel('books'));
    // A remote_id marks cleo as a remote user, which the row where ada adds cleo to planning
    // depends on. The assignment reaches the server because byName works on its stored records.
    user('cleo').remote_id = 'greenport';
});
// Without this the server would go on listening after the last test.
afterAll(() => server.close());

/**
 * Replaces each name in angle brackets with its id. A name that is not in ids loses its brackets
 * and is sent as plain text, so a typing error in a row shows up as a different refusal and not as
 * an error here.
 */
const withIds = (text: string) => text.replace(/<([\w-]+)>/g, (_match, name) => ids[name] ?? name);

// The columns are the user, method, path, body, expected status and expected error id, and the
// first four also fill the test's title. Vitest reads the rows while it collects the tests, before
// beforeAll has run, so they must hold placeholders: the real ids do not exist yet.
test.each([
    ['cleo', 'GET', '/channels/<budget>/posts', undefined, 403, 'api.context.permissions.app_error'],
    ['cleo', 'GET', '/channels/<budget>/groups', undefined, 403, 'api.context.permissions.app_error'],
    ['cleo', 'GET', '/posts/<secret>', undefined, 403, 'api.context.permissions.app_error'],
    ['cleo', 'GET', '/users?in_channel=<budget>', undefined, 403, 'api.context.permissions.app_error'],
    ['cleo', 'GET', '/users?not_in_channel=<budget>', undefined, 403, 'api.context.permissions.app_error'],
    ['cleo', 'GET', '/users/autocomplete?in_channel=<budget>', undefined, 403, 'api.context.permissions.app_error'],
    ['cleo', 'POST', '/users/search', {in_channel_id: '<budget>'}, 403, 'api.context.permissions.app_error'],
    ['cleo', 'POST', '/posts', {channel_id: '<planning>', message: 'x'}, 403, 'api.context.permissions.app_error'],
    ['gil', 'GET', '/channels/<town-square>/posts', undefined, 403, 'api.context.permissions.app_error'],
    [
        'ada',
        'POST',
        '/channels/<planning>/members',
        {user_id: '<cleo>'},
        403,
        'api.channel.add_members.remote_user.app_error',
    ],
    ['ben', 'GET', '/channels/nothing', undefined, 404, 'store.sql_channel.get.app_error'],
    ['ben', 'POST', '/posts', {channel_id: '<planning>'}, 400, 'api.context.invalid_body_param.app_error'],
    [
        'ben',
        'POST',
        '/posts',
        {channel_id: '<planning>', message: 'x', root_id: '<reply>'},
        400,
        'api.post.create_post.root_id.app_error',
    ],
    [
        'ben',
        'POST',
        '/posts',
        {channel_id: '<budget>', message: 'x', root_id: '<post>'},
        400,
        'api.post.create_post.root_id.app_error',
    ],
    [
        'ben',
        'POST',
        '/posts',
        {channel_id: '<books>', message: 'x'},
        400,
        'api.post.create_post.can_not_post_to_deleted.error',
    ],
    ['gil', 'PUT', '/posts/<post>/patch', {id: '<post>', message: 'x'}, 403, 'api.context.permissions.app_error'],
    ['gil', 'DELETE', '/posts/<post>', undefined, 403, 'api.context.permissions.app_error'],
    [
        'ben',
        'POST',
        '/reactions',
        {user_id: '<gil>', post_id: '<post>', emoji_name: 'x'},
        403,
        'api.context.permissions.app_error',
    ],
    ['ben', 'DELETE', '/channels/<books>', undefined, 400, 'api.channel.delete_channel.deleted.app_error'],
    [
        'ben',
        'PUT',
        '/channels/<books>/patch',
        {header: 'x'},
        400,
        'store.sql_channel.update.archived_channel.app_error',
    ],
    [
        'ada',
        'POST',
        '/channels/<planning>/restore',
        undefined,
        400,
        'api.channel.unarchive_channel.unarchive.app_error',
    ],
    ['ben', 'DELETE', '/channels/<town-square>/members/me', undefined, 400, 'api.channel.remove.default.app_error'],
    ['cleo', 'POST', '/channels/<budget>/members', {user_id: '<cleo>'}, 403, 'api.context.permissions.app_error'],
    [
        'ben',
        'POST',
        '/channels',
        {team_id: '<alpha>', name: 'planning', display_name: 'Plans', type: 'O'},
        400,
        'store.sql_channel.save_channel.exists.app_error',
    ],
    ['ben', 'POST', '/channels/direct', ['<ada>', '<gil>'], 403, 'api.context.permissions.app_error'],
    ['gil', 'POST', '/channels/direct', ['<gil>', '<cleo>'], 404, 'store.sql_user.get.app_error'],
    ['gil', 'POST', '/channels/group', ['<ada>', '<cleo>'], 404, 'store.sql_user.get.app_error'],
    [
        'gil',
        'POST',
        '/commands/execute',
        {channel_id: '<planning>', team_id: '<alpha>', command: '/msg cleo Hello'},
        400,
        'api.command.execute_command.failed.app_error',
    ],
    ['ben', 'POST', '/channels/group', ['<ada>'], 400, 'api.channel.create_group.bad_size.app_error'],
    ['ben', 'GET', '/teams/<beta>/channels/name/planning', undefined, 404, 'store.sql_channel.get.app_error'],
    ['ben', 'GET', '/users/me/teams/<beta>/threads/<post>', undefined, 404, 'store.sql_thread.get.app_error'],
    [
        'ben',
        'GET',
        '/users/<ada>/teams/<alpha>/channels/categories',
        undefined,
        403,
        'api.context.permissions.app_error',
    ],
    ['ben', 'POST', '/users', {username: 'finn', email: 'f@b.c'}, 400, 'api.context.invalid_body_param.app_error'],
    ['ben', 'POST', '/users', {username: 'here', password: 'x'}, 400, 'model.user.is_valid.username.app_error'],
    ['ben', 'PUT', '/users/me/patch', {username: 'all'}, 400, 'model.user.is_valid.username.app_error'],
    ['ben', 'GET', '/emoji/name/nothing', undefined, 404, 'store.sql_emoji.get.app_error'],
    [
        'ben',
        'POST',
        '/channels/members/me/view',
        {channel_id: 'nothing'},
        404,
        'store.sql_channel_member.get.app_error',
    ],
])('refuses %s: %s %s %j', async (username, method, path, body, status, id) => {
    // Creating the session directly avoids a sign-in with a password.
    const {token} = createSession(server.chat, byName(server.chat).user(username));
    // Placeholders are replaced in the JSON text, so they work in objects and arrays alike:
    // ['<ada>', '<gil>'] becomes two ids. An undefined body stays undefined, which the GET rows
    // need, because fetch throws for a GET with a body.
    const answer = await fetch(`${server.url}/api/v4${withIds(path)}`, {
        method,
        headers: {Authorization: `Bearer ${token}`},
        body: body && withIds(JSON.stringify(body)),
    });
    // Fields of the answer other than these two are ignored, so the wording of messages can change
    // freely. The status is compared twice because it must agree in the body and in the HTTP
    // response.
    expect(await answer.json()).toMatchObject({id, status_code: status});
    expect(answer.status).toBe(status);
});
