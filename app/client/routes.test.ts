/*
 * Calls the client's URL builders and operations against a chat server in the same process, and
 * compares the results with two tables. Sample records are created first, because the expected
 * requests contain their ids. The client gets a fixed clock and callbacks that note its requests
 * and analytics events in two shared arrays. The test of an operation empties both, makes one
 * call, and compares the request, the events and the answer. The operations share one server and
 * one login, so what a row changes is seen by the rows after it.
 */
import {afterAll, expect, test} from 'vitest';
import {ServerRequestError} from '@/model/server_error';
import {byName} from '../../server/chat/by_name';
import {readImageInfo} from '../../server/chat/images';
import {createCategory, getCategories} from '../../server/chat/rules/channels/categories';
import {createGroupChannel} from '../../server/chat/rules/channels/conversations';
import {addEmoji} from '../../server/chat/rules/emojis';
import {addFile} from '../../server/chat/rules/files';
import {createPost} from '../../server/chat/rules/posts/posts';
import {setTeamIcon} from '../../server/chat/rules/teams';
import {startChatServer} from '../../server/chat/server';
import {PASSWORD} from '../../server/sample/small';
import {findFaults, type Shape} from '../../test/support/shape';
import {type Client, createClient} from './client';
import type {ClientCore} from './core';

/** The smallest possible image. */
const PIXEL = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
/**
 * Serves as the custom emoji, the attached file and the icon of a team. The `image/png` in the
 * rows for their addresses comes from this type.
 */
const picture = {content: Buffer.from(PIXEL, 'base64'), type: 'image/png'};
/**
 * The same bytes in the form that the client takes for uploads. `createCustomEmoji` and
 * `uploadProfileImage` send it as form data.
 */
const upload = new Blob([picture.content], {type: picture.type});

/**
 * Started at the top level and not in a `beforeAll` hook, because `test.each` needs the finished
 * tables while the tests are collected, and those contain ids from the running server. The option
 * provides `controls`, which publish terms and change the configuration below.
 */
const server = await startChatServer({controls: true});
// Passed as a bare function, so `close` must work without `server` as its `this`.
afterAll(server.close);
const {chat, controls} = server;
/**
 * The server's own stores. Bots, groups, remote clusters and retention policies are written
 * straight into them, without a function from the server's rules and without a request.
 */
const {db} = chat;
/**
 * The setup assigns to fields of the returned records, such as `shared` and `timezone`, so these
 * must be the stored objects. With copies, the assignments would have no effect on the server.
 */
const {user, team, channel} = byName(chat);

/**
 * `ada` is the user who logs in and acts in the rows. The others are the ones who get added,
 * looked up or changed.
 */
const [ada, ben, cleo, gil] = [user('ada').id, user('ben').id, user('cleo').id, user('gil').id];
/**
 * The rows that update, join or delete a team use `beta`. The channels, categories and threads of
 * the other rows belong to `alpha`, which must last until the end.
 */
const [alpha, beta] = [team('alpha').id, team('beta').id];
/**
 * `books` is the channel that is edited, made private, opened again, archived and restored. Posts
 * and members are tested in `planning`, and `budget` serves to list the users who aren't in a
 * channel.
 */
const [planning, budget, books] = [channel('planning').id, channel('budget').id, channel('books').id];
/**
 * `getProfilesInGroupChannels` expects this id as a key of its answer. The row for
 * `createGroupChannel` makes a different channel, with `gil` in place of `ben`.
 */
const trio = createGroupChannel(chat, user('ada'), [user('ben'), user('cleo')]).id;
const work = createCategory(chat, ada, alpha, {display_name: 'Work', channel_ids: [planning]}).id;
/**
 * Read after `work` was created, so that it includes that category. The row for
 * `updateChannelCategoryOrder` needs it twice, parsed as the argument and as text in the expected
 * body. It has to run before the row that deletes `work`, or the order would name a missing
 * category.
 */
const order = JSON.stringify(getCategories(chat, ada, alpha).map(({id}) => id));

/**
 * The image of this emoji is requested by the address tests, which run before the operations.
 * Among those, the row that deletes it comes after the ones that load it.
 */
const emoji = addEmoji(chat, user('ada'), 'leaf', picture).id;
/**
 * `addFile` takes the facts about the image ready-made, so they are read from the bytes first. The
 * file is attached to `post` below, through `file_ids`. Its thumbnail and preview are expected as
 * `image/webp`, although the file itself is a PNG.
 */
const file = addFile(chat, user('ada'), channel('planning'), {
    ...picture,
    name: 'leaf.png',
    image: await readImageInfo(picture.content),
}).id;
setTeamIcon(chat, team('alpha'), picture);

/**
 * The slash in the action's id tests the encoding of path segments: the rows expect
 * `/actions/ask%2Fme`, where a plain slash would give another route. The action opens a dialog,
 * which is why both rows for post actions expect a `trigger_id`.
 */
const attachments = [{actions: [{id: 'ask/me', name: 'Ask', dialog: 'timeoff'}]}];
/**
 * Creates posts through the server's rules and not through the client, so they cause no request or
 * event. `more` is spread last and could also replace the channel or the message.
 */
const postMessage = (name: string, message: string, more = {}) =>
    createPost(chat, user(name), {channel_id: planning, message, ...more}).id;
/**
 * The order of these three posts matters. `getPostsAfter` starts from `first` and `getPostsBefore`
 * from `reply`, and both answers must contain `post`, which lies between them. `first` is also the
 * post that gets deleted, after the rows that use it, so that `post` remains for the reactions and
 * threads.
 */
const first = postMessage('ada', 'Good morning.');
const post = postMessage('ada', 'Who waters the plants?', {file_ids: [file], props: {attachments}});
/**
 * Makes a thread of `post`, which the rows for threads load and mark as read.
 */
const reply = postMessage('ben', 'I do.', {root_id: post});

/**
 * Chosen here, because the records that use them are put into the stores directly. `device`
 * belongs to no record: the rows for `login` and `attachDevice` send it as the device id.
 */
const [bot, group, remote, device] = ['bot1', 'group1', 'remote1', 'android_rn:device1'];
db.bots.set(bot, {user_id: bot});
// The rows for the groups of teams and channels set `filter_allow_reference`, so without
// `allow_reference` they would not get this group.
db.groups.set(group, {id: group, name: 'growers', display_name: 'Growers', allow_reference: true});
// `ben` is a member because `getGroupsByUserId` asks for his groups.
db.groupMembers.set(group, new Set([ben, cleo]));
// The link to `alpha` is for the row that loads the groups of a team. The link to `beta` is for
// `getProfilesNotInTeam`, which asks for that team with `group_constrained` set.
db.groupTeams = [alpha, beta].map(team_id => ({group_id: group, team_id}));
// Provides the key `planning` in the answer of `getAllGroupsAssociatedToChannelsInTeam`, and the
// group that `getAllGroupsAssociatedToChannel` expects.
db.groupChannels = [{group_id: group, team_id: alpha, channel_id: planning}];
db.remoteClusters.set(remote, {remote_id: remote, display_name: 'Greenport'});
// The rows for retention policies expect entries with a `team_id` or a `channel_id`, so each list
// gets one.
db.retention.teams = [{team_id: alpha, post_duration: 30}];
db.retention.channels = [{channel_id: planning, post_duration: 30}];
// `getSharedChannels` asks for the shared channels of `alpha`, so one has to be marked.
channel('planning').shared = true;
// Gives `getChannelTimezones` a zone to return, since `ben` is a member of `planning`. The flag is
// a text and not a boolean.
user('ben').timezone = {useAutomaticTimezone: 'true', automaticTimezone: 'Europe/Lisbon', manualTimezone: ''};
/**
 * `updateMyTermsOfServiceStatus` accepts these terms by their id, so they have to be published
 * before the table is built.
 */
const terms = controls.publishTerms('ada', 'Be kind.').id;
// The values are texts, and `getClientConfigOld` compares `EnableDeveloper` with 'true' to turn
// the error log on or off. That row runs before `logClientError`, which throws without a request
// if the log is off. `EnableLdap` is for the login with `ldapOnly`.
controls.changeConfig({EnableLdap: 'true', EnableDeveloper: 'true'});

/**
 * Read once from the server's clock and then fixed, so that a time in a request can be predicted.
 * `ping` must send exactly this number, and the rows for `getMyChannels` and
 * `updateThreadReadForUser` pass it as an argument.
 */
const now = chat.clock();
/**
 * The callbacks of the client keep adding to this array and to `events`, so the tests empty them
 * and never replace them.
 */
const requests: string[] = [];
const events: Array<[string, object | undefined]> = [];

/**
 * Turns a body into the text that follows the path in a noted request. JSON stays as it is, and no
 * body gives an empty text. Form data becomes a list in the order of its fields, with files
 * reduced to a word, as in `[image=Blob, emoji={"name":"wave"}]`.
 */
const textOf = (body: RequestInit['body']) =>
    body instanceof FormData
        ? ` [${[...body].map(([name, value]) => `${name}=${value instanceof Blob ? 'Blob' : value}`).join(', ')}]`
        : body
          ? ` ${body}`
          : '';

/**
 * The `fetch` callback notes a request and then sends it, so the answers come from the server. The
 * base route is cut off, which leaves `GET /users/me`, but addresses of plugins lie outside it and
 * stay whole. The callback refers to `client` itself, which works because it first runs after
 * `createClient` has returned.
 */
const client = createClient({
    now: () => now,
    trackAPI: (event, properties) => events.push([event, properties]),
    fetch: (url, init) => {
        requests.push(`${init.method?.toUpperCase()} ${url.replace(client.getBaseRoute(), '')}${textOf(init.body)}`);
        return fetch(url, init);
    },
});
// Has to come before the login, which is the first request to the server.
client.setUrl(server.url);
// Lets the row for `logClientError` pass when it runs alone, without the row that loads the
// configuration and sets this.
client.setEnableLogging(true);
// The rows act as this user. The login itself also goes through the callbacks above, so the arrays
// aren't empty when the first test starts.
await client.login('ada', PASSWORD);

/**
 * These four numbers occur in channel members, in the answer of `markPostAsUnread` and in the
 * unread counts of teams. In these shapes, a constructor such as `Number` stands for a value of
 * that type.
 */
const counts = {msg_count: Number, mention_count: Number, msg_count_root: Number, mention_count_root: Number};
// biome-ignore format: one kind of record a line
const a = {
    category: {id: String, team_id: String, type: String, display_name: String, sorting: String, channel_ids: Array},
    channel: {id: String, team_id: String, type: String, name: String, display_name: String, header: String, purpose: String, creator_id: String, create_at: Number, update_at: Number, delete_at: Number, last_post_at: Number, total_msg_count: Number, total_msg_count_root: Number},
    channelMember: {...counts, channel_id: String, user_id: String, roles: String, last_viewed_at: Number, notify_props: {push: String}},
    command: {id: String, trigger: String, team_id: String, display_name: String, description: String, auto_complete: Boolean, auto_complete_desc: String, auto_complete_hint: String},
    emoji: {id: String, name: String, creator_id: String},
    file: {id: String, user_id: String, post_id: String, name: String, extension: String, size: Number, mime_type: String},
    group: {id: String, name: String, display_name: String},
    post: {id: String, channel_id: String, root_id: String, user_id: String, create_at: Number, update_at: Number, edit_at: Number, delete_at: Number, type: String, message: String, props: {}},
    preference: {user_id: String, category: String, name: String, value: String},
    reaction: {user_id: String, post_id: String, emoji_name: String},
    role: {id: String, name: String, permissions: [String]},
    session: {id: String, user_id: String, create_at: Number, expires_at: Number},
    status: {user_id: String, status: String},
    team: {id: String, name: String, display_name: String, type: String, allow_open_invite: Boolean, delete_at: Number},
    teamMember: {team_id: String, user_id: String, roles: String},
    user: {id: String, username: String, first_name: String, last_name: String, nickname: String, email: String, position: String, roles: String, locale: String, auth_service: String, update_at: Number, delete_at: Number},
};

/**
 * Expected where an operation returns no data. `noData` creates `{status: 'OK'}` from any
 * response, so for those operations it shows that the call succeeded, not what the server sent.
 */
const done = {status: String};
/**
 * The key is the id of `post`, so that post must be in the answer. Some rows prepare this for
 * later ones: `savePreferences` flags the post before `getFlaggedPosts`, and `pinPost` comes
 * before `getPinnedPosts`.
 */
const posts = {order: [String], posts: {[post]: a.post}};
/**
 * Only the id of a participant is expected, so the shape fits both rows that load threads, with
 * `extended=false` and with `extended=true`.
 */
const thread = {
    id: String,
    reply_count: Number,
    last_reply_at: Number,
    last_viewed_at: Number,
    participants: [{id: String}],
    post: a.post,
    unread_replies: Number,
    unread_mentions: Number,
};

/**
 * Leaves out what the client has from its core, such as `getBaseRoute`, so that the tables need
 * rows only for what the mixins add.
 */
type Resources = Omit<Client, keyof ClientCore>;
/**
 * Maps each member that returns a promise to its own name and the others to `never`, which
 * vanishes when the names are joined into a union. `getPost` is therefore an operation, but
 * `getFileUrl`, which returns a string, isn't.
 */
type Operation = {
    [K in keyof Resources]: Resources[K] extends (...args: never[]) => Promise<unknown> ? K : never;
}[keyof Resources];

/** The arguments, the request with its body as JSON, the shape of the response, and the analytics events in order. */
type Row<K extends Operation> = [
    args: unknown[],
    request: string,
    answer: Shape<Awaited<ReturnType<Resources[K]>>> | typeof ServerRequestError,
    events?: Record<string, object | undefined>,
];

/**
 * The route has `me` whichever user id is passed, as the rows with `ben` show.
 */
const categories = `/users/me/teams/${alpha}/channels/categories`;
const threads = `/users/${ada}/teams/${alpha}/threads`;
/**
 * Also used after the path of a user, for `getPostsUnread`.
 */
const inPlanning = `/channels/${planning}/posts`;
/**
 * What `threadQuery` gives without options. Requests are compared as texts, so the order of the
 * parameters counts too.
 */
const flags = 'skipFetchThreads=false&collapsedThreads=false&collapsedThreadsExtended=false';
/**
 * Written out instead of taken from the constant, so that a changed default page size makes these
 * rows fail.
 */
const page = 'page=0&per_page=60';
/**
 * Plugins have their routes beside the API and not under its base route, so the expected texts
 * contain the server's whole URL.
 */
const apps = `${server.url}/plugins/com.halvane.apps/api/v1`;
const calls = `${server.url}/plugins/com.halvane.calls`;

/**
 * The members that aren't operations. Each of the two tables must have a row for every name in its
 * type, so a new member of the client fails the type check until it is added to one of them.
 */
type Address = Exclude<keyof Resources, Operation>;

/** The arguments, the expected URL, and the content type if the URL can be requested by itself. */
// biome-ignore format: one address a line
const addresses: Record<Address, [args: unknown[], address: string, type?: string]> = {
    getUsersRoute: [[], '/users'],
    getUserRoute: [[ada], `/users/${ada}`],
    getPreferencesRoute: [[ada], `/users/${ada}/preferences`],
    getUserThreadsRoute: [[ada, alpha], threads],
    getUserThreadRoute: [[ada, alpha, post], `${threads}/${post}`],
    getProfilePictureUrl: [[ada, 7], `/users/${ada}/image?_=7`, 'image/png'],
    getDefaultProfilePictureUrl: [[ada], `/users/${ada}/image/default`, 'image/png'],

    getTeamsRoute: [[], '/teams'],
    getTeamRoute: [[alpha], `/teams/${alpha}`],
    getTeamNameRoute: [['alpha'], '/teams/name/alpha'],
    getTeamMembersRoute: [[alpha], `/teams/${alpha}/members`],
    getTeamMemberRoute: [[alpha, ben], `/teams/${alpha}/members/${ben}`],
    getTeamIconUrl: [[alpha, 7], `/teams/${alpha}/image?_=7`, 'image/png'],

    getChannelsRoute: [[], '/channels'],
    getChannelRoute: [[planning], `/channels/${planning}`],
    getChannelMembersRoute: [[planning], `/channels/${planning}/members`],
    getChannelMemberRoute: [[planning, ben], `/channels/${planning}/members/${ben}`],
    getChannelCategoriesRoute: [[ben, alpha], categories],
    getSharedChannelsRoute: [[], '/sharedchannels'],

    getPostsRoute: [[], '/posts'],
    getPostRoute: [[post], `/posts/${post}`],
    getReactionsRoute: [[], '/reactions'],
    getFilesRoute: [[], '/files'],
    getFileRoute: [[file], `/files/${file}`],
    getFileUrl: [[file, 0], `/files/${file}`, 'image/png'],
    getFileThumbnailUrl: [[file, 7], `/files/${file}/thumbnail?7`, 'image/webp'],
    getFilePreviewUrl: [[file, 7], `/files/${file}/preview?7`, 'image/webp'],
    getEmojisRoute: [[], '/emoji'],
    getEmojiRoute: [[emoji], `/emoji/${emoji}`],
    getCustomEmojiImageUrl: [[emoji], `/emoji/${emoji}/image`, 'image/png'],

    getBotsRoute: [[], '/bots'],
    getBotRoute: [[bot], `/bots/${bot}`],
    getCommandsRoute: [[], '/commands'],
    getIncomingHooksRoute: [[], '/hooks/incoming'],
    getIncomingHookRoute: [['hook1'], '/hooks/incoming/hook1'],
    getOutgoingHooksRoute: [[], '/hooks/outgoing'],
    getOutgoingHookRoute: [['hook1'], '/hooks/outgoing/hook1'],
    getOAuthRoute: [[], `${server.url}/oauth`],
    getOAuthAppsRoute: [[], '/oauth/apps'],
    getOAuthAppRoute: [['app1'], '/oauth/apps/app1'],
    getAppsProxyRoute: [[], `${server.url}/plugins/com.halvane.apps`],
    getCallsRoute: [[], calls],

    getBrandRoute: [[], '/brand'],
    getBrandImageUrl: [[7], '/brand/image?t=7', 'image/png'],
    getDataRetentionRoute: [[], '/data_retention'],
    getRolesRoute: [[], '/roles'],
    getTimezonesRoute: [[], '/system/timezones'],
    getRedirectLocationRoute: [[], '/redirect_location'],
    getWebSocketUrl: [[], '/websocket'],
};

// The title takes the name of the member from each entry. These tests are defined before those of
// the operations and run first, while the sample records are still unchanged.
test.each(Object.entries(addresses))('%s', async (name, [args, address, type]) => {
    // The cast is needed because the table holds the arguments as `unknown`. The function is taken
    // off the client and called by itself, so a builder that used `this` would fail here.
    const build = client[name as Address] as (...args: unknown[]) => string;
    const built = build(...args);
    // An address outside the base route, such as that of `getOAuthRoute`, is compared with the
    // server's URL in front. The rows for files cover both cases of a timestamp: 7 adds `?7`,
    // while 0 counts as none and adds nothing.
    expect(built.replace(client.getBaseRoute(), '')).toBe(address);
    // Rows without a type are compared as text only. Many of them are just the beginning of longer
    // routes.
    if (type) {
        // This is the global `fetch`, so the request isn't noted in `requests`. The options come
        // from the client, as for its own requests.
        const {headers} = await fetch(built, client.getOptions({}));
        expect(headers.get('content-type')).toBe(type);
    }
});

/** The operations run in this order, because some need the results of earlier ones. */
// biome-ignore format: one operation a line
const operations: {[K in Operation]: Row<K>} = {
    executeAppCall: [[{path: '/create', context: {app_id: 'app1', user_agent: 'web'}}, 'submit'], `POST ${apps}/call {"path":"/create/submit","context":{"app_id":"app1","user_agent":"mobile"}}`, ServerRequestError],
    getAppsBindings: [[ada, planning, alpha], `GET ${apps}/bindings?user_id=${ada}&channel_id=${planning}&team_id=${alpha}&user_agent=mobile`, Array],

    getBot: [[bot], `GET /bots/${bot}`, {user_id: String}],
    getBots: [[], `GET /bots?${page}`, [{user_id: String}]],
    getBotsIncludeDeleted: [[], `GET /bots?include_deleted=true&${page}`, [{user_id: String}]],

    enableChannelCalls: [[planning], `POST ${calls}/${planning} {"enabled":true}`, done],
    disableChannelCalls: [[planning], `POST ${calls}/${planning} {"enabled":false}`, done],
    getCalls: [[], `GET ${calls}/channels`, [{channel_id: String, enabled: Boolean}]],
    getCallsConfig: [[], `GET ${calls}/config`, {ICEServers: Array}],

    getChannelCategories: [[ada, alpha], `GET ${categories}`, {categories: [a.category], order: [String]}],
    getChannelCategory: [[ben, alpha, work], `GET ${categories}/${work}`, a.category],
    updateChannelCategory: [[ada, alpha, {id: work, display_name: 'Desk'}], `PUT ${categories}/${work} {"id":"${work}","display_name":"Desk"}`, a.category],
    updateChannelCategories: [[ada, alpha, [{id: work, display_name: 'Desk'}]], `PUT ${categories} [{"id":"${work}","display_name":"Desk"}]`, [a.category]],
    updateChannelCategoryOrder: [[ada, alpha, JSON.parse(order)], `PUT ${categories}/order ${order}`, [String]],
    deleteChannelCategory: [[ada, alpha, work], `DELETE ${categories}/${work}`, done],
    createChannelCategory: [[ada, alpha, {display_name: 'Work'}], `POST ${categories} {"display_name":"Work"}`, a.category],

    getMyChannelMember: [[planning], `GET /channels/${planning}/members/me`, a.channelMember],
    getMyChannelMembers: [[alpha], `GET /users/me/teams/${alpha}/channels/members`, [a.channelMember]],
    getChannelMember: [[planning, ben], `GET /channels/${planning}/members/${ben}`, a.channelMember],
    getChannelMembers: [[planning], `GET /channels/${planning}/members?${page}`, [a.channelMember]],
    getChannelMembersByIds: [[planning, [ben]], `POST /channels/${planning}/members/ids ["${ben}"]`, [a.channelMember]],
    addToChannel: [[cleo, planning], `POST /channels/${planning}/members {"user_id":"${cleo}","channel_id":"${planning}","post_root_id":""}`, a.channelMember, {api_channels_add_member: {channel_id: planning}}],
    removeFromChannel: [[cleo, planning], `DELETE /channels/${planning}/members/${cleo}`, done, {api_channels_remove_member: {channel_id: planning}}],
    updateChannelNotifyProps: [[{channel_id: planning, user_id: ada, push: 'all'}], `PUT /channels/${planning}/members/${ada}/notify_props {"channel_id":"${planning}","user_id":"${ada}","push":"all"}`, done, {api_users_update_channel_notifications: {channel_id: planning}}],
    viewMyChannel: [[planning, ''], `POST /channels/members/me/view {"channel_id":"${planning}","prev_channel_id":"","collapsed_threads_supported":true}`, done],

    getAllChannels: [[], `GET /channels?${page}&not_associated_to_group=&exclude_default_channels=false&include_total_count=false`, [a.channel]],
    getChannels: [[alpha], `GET /teams/${alpha}/channels?${page}`, [a.channel]],
    getMyChannels: [[alpha, true, now], `GET /users/me/teams/${alpha}/channels?include_deleted=true&last_delete_at=${now}`, [a.channel]],
    autocompleteChannels: [[alpha, 'plan'], `GET /teams/${alpha}/channels/autocomplete?name=plan`, [a.channel]],
    autocompleteChannelsForSearch: [[alpha, 'plan'], `GET /teams/${alpha}/channels/search_autocomplete?name=plan`, [a.channel]],
    searchChannels: [[alpha, 'plan'], `POST /teams/${alpha}/channels/search {"term":"plan"}`, [a.channel]],
    getChannel: [[planning], `GET /channels/${planning}`, a.channel, {api_channel_get: {channel_id: planning}}],
    getChannelByNameAndTeamName: [['alpha', 'planning'], 'GET /teams/name/alpha/channels/name/planning?include_deleted=false', a.channel, {api_channel_get_by_name_and_teamName: {channel_name: 'planning', team_name: 'alpha', include_deleted: false}}],
    getChannelStats: [[planning], `GET /channels/${planning}/stats`, {channel_id: String, member_count: Number, guest_count: Number, pinnedpost_count: Number}],
    getChannelTimezones: [[planning], `GET /channels/${planning}/timezones`, [String]],
    getChannelMemberCountsByGroup: [[planning, true], `GET /channels/${planning}/member_counts_by_group?include_timezones=true`, [{group_id: String, channel_member_count: Number, channel_member_timezones_count: Number}]],
    createChannel: [[{team_id: alpha, type: 'O', name: 'garden', display_name: 'Garden'}], `POST /channels {"team_id":"${alpha}","type":"O","name":"garden","display_name":"Garden"}`, a.channel, {api_channels_create: {team_id: alpha}}],
    createDirectChannel: [[[ada, cleo]], `POST /channels/direct ["${ada}","${cleo}"]`, a.channel, {api_channels_create_direct: undefined}],
    createGroupChannel: [[[ada, cleo, gil]], `POST /channels/group ["${ada}","${cleo}","${gil}"]`, a.channel, {api_channels_create_group: undefined}],
    updateChannel: [[{id: books, header: 'Hi'}], `PUT /channels/${books} {"id":"${books}","header":"Hi"}`, a.channel, {api_channels_update: {channel_id: books}}],
    patchChannel: [[books, {header: 'Ho'}], `PUT /channels/${books}/patch {"header":"Ho"}`, a.channel, {api_channels_patch: {channel_id: books}}],
    convertChannelToPrivate: [[books], `POST /channels/${books}/convert`, a.channel, {api_channels_convert_to_private: {channel_id: books}}],
    updateChannelPrivacy: [[books, 'O'], `PUT /channels/${books}/privacy {"privacy":"O"}`, a.channel, {api_channels_update_privacy: {channel_id: books, privacy: 'O'}}],
    deleteChannel: [[books], `DELETE /channels/${books}`, done, {api_channels_delete: {channel_id: books}}],
    getArchivedChannels: [[alpha], `GET /teams/${alpha}/channels/deleted?${page}`, [a.channel]],
    searchArchivedChannels: [[alpha, 'books'], `POST /teams/${alpha}/channels/search_archived {"term":"books"}`, [a.channel]],
    getChannelByName: [[alpha, 'books', true], `GET /teams/${alpha}/channels/name/books?include_deleted=true`, a.channel],
    unarchiveChannel: [[books], `POST /channels/${books}/restore`, done, {api_channels_unarchive: {channel_id: books}}],

    createCustomEmoji: [[{name: 'wave'}, upload], 'POST /emoji [image=Blob, emoji={"name":"wave"}]', a.emoji, {api_emoji_custom_add: undefined}],
    getCustomEmoji: [[emoji], `GET /emoji/${emoji}`, a.emoji],
    getCustomEmojiByName: [['wave'], 'GET /emoji/name/wave', a.emoji],
    getCustomEmojis: [[], `GET /emoji?${page}&sort=`, [a.emoji]],
    searchCustomEmoji: [['wa', {prefix_only: true}], 'POST /emoji/search {"term":"wa","prefix_only":true}', [a.emoji]],
    autocompleteCustomEmoji: [['wa'], 'GET /emoji/autocomplete?name=wa', [a.emoji]],
    deleteCustomEmoji: [[emoji], `DELETE /emoji/${emoji}`, done, {api_emoji_custom_delete: undefined}],

    getFilePublicLink: [[file], `GET /files/${file}/link`, {link: String}],

    ping: [[], `GET /system/ping?time=${now}`, done],
    getClientConfigOld: [[], 'GET /config/client?format=old', {Version: String}],
    logClientError: [['Oops'], 'POST /logs {"message":"Oops","level":"ERROR"}', done],
    getTimezones: [[], 'GET /system/timezones', [String]],
    getRolesByNames: [[['system_user']], 'POST /roles/names ["system_user"]', [a.role]],
    getGlobalDataRetentionPolicy: [[], 'GET /data_retention/policy', {message_deletion_enabled: Boolean, message_retention_cutoff: Number}],
    getTeamDataRetentionPolicies: [[ada], `GET /users/${ada}/data_retention/team_policies?${page}`, {policies: [{team_id: String, post_duration: Number}], total_count: Number}],
    getChannelDataRetentionPolicies: [[ada], `GET /users/${ada}/data_retention/channel_policies?${page}`, {policies: [{channel_id: String, post_duration: Number}], total_count: Number}],
    getOpenGraphMetadata: [['https://a.example'], 'POST /opengraph {"url":"https://a.example"}', {url: String}],
    getRedirectLocation: [['https://a.example'], 'GET /redirect_location?url=https%3A%2F%2Fa.example', {location: String}],

    getGroups: [[], `GET /groups?filter_allow_reference=false&${page}&since=0`, [a.group]],
    getGroupsByUserId: [[ben], `GET /users/${ben}/groups`, [a.group]],
    getAllGroupsAssociatedToTeam: [[alpha, true], `GET /teams/${alpha}/groups?paginate=false&filter_allow_reference=true`, {groups: [a.group]}],
    getAllGroupsAssociatedToChannelsInTeam: [[alpha, true], `GET /teams/${alpha}/groups_by_channels?paginate=false&filter_allow_reference=true`, {groups: {[planning]: [a.group]}}],
    getAllGroupsAssociatedToChannel: [[planning, true], `GET /channels/${planning}/groups?paginate=false&filter_allow_reference=true`, {groups: [a.group]}],

    getCommandsList: [[alpha], `GET /commands?team_id=${alpha}`, [a.command]],
    getAutocompleteCommandsList: [[alpha], `GET /teams/${alpha}/commands/autocomplete?${page}`, [a.command]],
    getCommandAutocompleteSuggestionsList: [['/join p', alpha, {channel_id: planning}], `GET /teams/${alpha}/commands/autocomplete_suggestions?channel_id=${planning}&user_input=%2Fjoin%20p`, [{Complete: String, Suggestion: String, Hint: String, Description: String}]],
    executeCommand: [['/timeoff', {channel_id: planning, team_id: alpha}], `POST /commands/execute {"command":"/timeoff","channel_id":"${planning}","team_id":"${alpha}"}`, {trigger_id: String}, {api_integrations_used: undefined}],
    addCommand: [[{team_id: alpha, trigger: 'hi'}], `POST /commands {"team_id":"${alpha}","trigger":"hi"}`, a.command, {api_integrations_created: undefined}],
    submitInteractiveDialog: [[{callback_id: 'timeoff'}], 'POST /actions/dialogs/submit {"callback_id":"timeoff"}', {errors: {days: String}}, {api_interactive_messages_dialog_submitted: undefined}],

    savePreferences: [[ada, [{category: 'flagged_post', name: post, value: 'true'}]], `PUT /users/${ada}/preferences [{"category":"flagged_post","name":"${post}","value":"true"}]`, done],
    getMyPreferences: [[], 'GET /users/me/preferences', [a.preference]],

    createPost: [[{channel_id: planning, root_id: post, message: 'Hi'}], `POST /posts {"channel_id":"${planning}","root_id":"${post}","message":"Hi"}`, a.post, {api_posts_create: {channel_id: planning}, api_posts_replied: {channel_id: planning}}],
    updatePost: [[{id: post, channel_id: planning}], `PUT /posts/${post} {"id":"${post}","channel_id":"${planning}"}`, a.post, {api_posts_update: {channel_id: planning}}],
    patchPost: [[{id: post, channel_id: planning}], `PUT /posts/${post}/patch {"id":"${post}","channel_id":"${planning}"}`, a.post, {api_posts_patch: {channel_id: planning}}],
    getPost: [[post], `GET /posts/${post}`, a.post],
    getPostThread: [[post, {fetchThreads: false, collapsedThreads: true}], `GET /posts/${post}/thread?skipFetchThreads=true&collapsedThreads=true&collapsedThreadsExtended=false`, posts],
    getFileInfosForPost: [[post], `GET /posts/${post}/files/info`, [a.file]],
    pinPost: [[post], `POST /posts/${post}/pin`, done, {api_posts_pin: undefined}],
    getPinnedPosts: [[planning], `GET /channels/${planning}/pinned`, posts, {api_posts_get_pinned: {channel_id: planning}}],
    unpinPost: [[post], `POST /posts/${post}/unpin`, done, {api_posts_unpin: undefined}],
    markPostAsUnread: [[ada, post], `POST /users/${ada}/posts/${post}/set_unread {"collapsed_threads_supported":true}`, {...counts, team_id: String, channel_id: String, last_viewed_at: Number}, {api_post_set_unread_post: undefined}],
    getPosts: [[planning], `GET ${inPlanning}?${page}&${flags}`, posts],
    getPostsSince: [[planning, 1], `GET ${inPlanning}?since=1&${flags}`, posts],
    getPostsBefore: [[planning, reply], `GET ${inPlanning}?before=${reply}&${page}&${flags}`, posts, {api_posts_get_before: {channel_id: planning}}],
    getPostsAfter: [[planning, first], `GET ${inPlanning}?after=${first}&${page}&${flags}`, posts, {api_posts_get_after: {channel_id: planning}}],
    getPostsUnread: [[planning, ada], `GET /users/${ada}${inPlanning}/unread?limit_before=30&limit_after=30&${flags}`, posts],
    getFlaggedPosts: [[ada], `GET /users/${ada}/posts/flagged?channel_id=&team_id=&${page}`, posts, {api_posts_get_flagged: {team_id: ''}}],
    searchPostsWithParams: [['', {terms: 'plants'}], 'POST /posts/search {"terms":"plants"}', {...posts, matches: {[post]: [String]}}, {api_posts_search: {team_id: ''}}],
    searchPosts: [[alpha, 'plants', true], `POST /teams/${alpha}/posts/search {"terms":"plants","is_or_search":true}`, posts, {api_posts_search: {team_id: alpha}}],
    doPostActionWithCookie: [[post, 'ask/me', 'cookie', 'red'], `POST /posts/${post}/actions/ask%2Fme {"selected_option":"red","cookie":"cookie"}`, {trigger_id: String}, {api_interactive_messages_menu_selected: undefined}],
    doPostAction: [[post, 'ask/me'], `POST /posts/${post}/actions/ask%2Fme {"selected_option":""}`, {trigger_id: String}, {api_interactive_messages_button_clicked: undefined}],
    deletePost: [[first], `DELETE /posts/${first}`, done, {api_posts_delete: undefined}],
    deletePreferences: [[ada, [{category: 'flagged_post', name: post}]], `POST /users/${ada}/preferences/delete [{"category":"flagged_post","name":"${post}"}]`, done],

    getProfiles: [[2, 60, {page: 0, active: true}], `GET /users?${page}&active=true`, [a.user], {api_profiles_get: undefined}],
    getProfilesByIds: [[[ben], {since: 1}], `POST /users/ids?since=1 ["${ben}"]`, [a.user], {api_profiles_get_by_ids: undefined}],
    getProfilesByUsernames: [[['ben']], 'POST /users/usernames ["ben"]', [a.user], {api_profiles_get_by_usernames: undefined}],
    getProfilesInTeam: [[alpha, {active: true}], `GET /users?active=true&in_team=${alpha}&${page}&sort=`, [a.user], {api_profiles_get_in_team: {team_id: alpha, sort: ''}}],
    getProfilesNotInTeam: [[beta, true], `GET /users?not_in_team=${beta}&${page}&group_constrained=true`, [a.user], {api_profiles_get_not_in_team: {team_id: beta, group_constrained: true}}],
    getProfilesWithoutTeam: [[], `GET /users?without_team=1&${page}`, [a.user], {api_profiles_get_without_team: undefined}],
    getProfilesInChannel: [[planning], `GET /users?in_channel=${planning}&${page}&sort=`, [a.user], {api_profiles_get_in_channel: {channel_id: planning}}],
    getProfilesInGroupChannels: [[[trio]], `POST /users/group_channels ["${trio}"]`, {[trio]: [a.user]}, {api_profiles_get_in_group_channels: {channelsIds: [trio]}}],
    getProfilesNotInChannel: [[{team_id: alpha, channel_id: budget, group_constrained: false}], `GET /users?in_team=${alpha}&not_in_channel=${budget}&${page}`, [a.user], {api_profiles_get_not_in_channel: {team_id: alpha, channel_id: budget, group_constrained: false}}],

    addReaction: [[ada, post, '+1'], `POST /reactions {"user_id":"${ada}","post_id":"${post}","emoji_name":"+1"}`, a.reaction, {api_reactions_save: {post_id: post}}],
    getReactionsForPost: [[post], `GET /posts/${post}/reactions`, [a.reaction]],
    removeReaction: [[ada, post, '+1'], `DELETE /users/${ada}/posts/${post}/reactions/%2B1`, done, {api_reactions_delete: {post_id: post}}],

    getRemoteClusterInfo: [[remote], `GET /sharedchannels/remote_info/${remote}`, {remote_id: String, display_name: String}],
    getSharedChannels: [[alpha], `GET /sharedchannels/${alpha}?${page}`, [{id: String, team_id: String, name: String, display_name: String, header: String, purpose: String, creator_id: String, create_at: Number, update_at: Number}]],

    getStatusesByIds: [[[ada]], `POST /users/status/ids ["${ada}"]`, [a.status]],
    getStatus: [[ada], `GET /users/${ada}/status`, a.status],
    updateStatus: [[{user_id: ada, status: 'dnd'}], `PUT /users/${ada}/status {"user_id":"${ada}","status":"dnd"}`, done],
    updateCustomStatus: [[{emoji: 'tea'}], 'PUT /users/me/status/custom {"emoji":"tea"}', done],
    unsetCustomStatus: [[], 'DELETE /users/me/status/custom', done],
    removeRecentCustomStatus: [[{emoji: 'tea'}], 'POST /users/me/status/custom/recent/delete {"emoji":"tea"}', done],

    getTermsOfService: [[], 'GET /terms_of_service', {id: String, create_at: Number, user_id: String, text: String}],
    updateMyTermsOfServiceStatus: [[terms, true], `POST /users/me/terms_of_service {"termsOfServiceId":"${terms}","accepted":true}`, done],

    getUserThreads: [[ada, alpha], `GET ${threads}?before=&after=&per_page=60&extended=false&deleted=false&unread=false&since=0`, {threads: [thread], total: Number, total_unread_threads: Number, total_unread_mentions: Number}],
    getUserThread: [[ada, alpha, post, true], `GET ${threads}/${post}?extended=true`, thread],
    updateThreadsReadForUser: [[ada, alpha], `PUT ${threads}/read`, done],
    updateThreadReadForUser: [[ada, alpha, post, now], `PUT ${threads}/${post}/read/${now}`, done],
    updateThreadFollowForUser: [[ada, alpha, post, false], `DELETE ${threads}/${post}/following`, done],

    getMe: [[], 'GET /users/me', a.user],
    getUser: [[ben], `GET /users/${ben}`, a.user],
    getUserByUsername: [['ben'], 'GET /users/username/ben', a.user],
    getUserByEmail: [['ben@example.org'], 'GET /users/email/ben%40example.org', a.user],
    getKnownUsers: [[], 'GET /users/known', [String], {api_get_known_users: undefined}],
    autocompleteUsers: [['be', alpha, planning], `GET /users/autocomplete?in_team=${alpha}&in_channel=${planning}&name=be&limit=25`, {users: [a.user], out_of_channel: Array}],
    searchUsers: [['be', {team_id: alpha}], `POST /users/search {"term":"be","team_id":"${alpha}"}`, [a.user], {api_search_users: undefined}],
    createUser: [[{username: 'finn', email: 'f@b.example', password: PASSWORD}, 'token1', ''], `POST /users?t=token1 {"username":"finn","email":"f@b.example","password":"${PASSWORD}"}`, a.user, {api_users_create: undefined}],
    patchMe: [[{nickname: 'A'}], 'PUT /users/me/patch {"nickname":"A"}', a.user],
    patchUser: [[{id: ben}], `PUT /users/${ben}/patch {"id":"${ben}"}`, a.user, {api_users_patch: undefined}],
    updateUser: [[{id: ben}], `PUT /users/${ben} {"id":"${ben}"}`, a.user, {api_users_update: undefined}],
    demoteUserToGuest: [[ben], `POST /users/${ben}/demote`, done, {api_users_demote_user_to_guest: undefined}],
    uploadProfileImage: [[ada, upload, 'me.png'], `POST /users/${ada}/image [image=Blob]`, done],
    setDefaultProfileImage: [[ada], `DELETE /users/${ada}/image`, done, {api_users_set_default_profile_picture: undefined}],

    getTeams: [[0, 60, true], `GET /teams?${page}&include_total_count=true`, {teams: [a.team], total_count: Number}],
    getTeam: [[alpha], `GET /teams/${alpha}`, a.team],
    getTeamByName: [['alpha'], 'GET /teams/name/alpha', a.team, {api_teams_get_team_by_name: undefined}],
    getTeamsForUser: [[ben], `GET /users/${ben}/teams`, [a.team]],
    getTeamStats: [[alpha], `GET /teams/${alpha}/stats`, {team_id: String, total_member_count: Number, active_member_count: Number}],
    getMyTeams: [[], 'GET /users/me/teams', [a.team]],
    getMyTeamMembers: [[], 'GET /users/me/teams/members', [a.teamMember]],
    getMyTeamUnreads: [[], 'GET /users/me/teams/unread', [{...counts, team_id: String}]],
    createTeam: [[{name: 'gamma', display_name: 'Gamma'}], 'POST /teams {"name":"gamma","display_name":"Gamma"}', a.team, {api_teams_create: undefined}],
    updateTeam: [[{id: beta}], `PUT /teams/${beta} {"id":"${beta}"}`, a.team, {api_teams_update_name: {team_id: beta}}],
    patchTeam: [[{id: beta}], `PUT /teams/${beta}/patch {"id":"${beta}"}`, a.team, {api_teams_patch_name: {team_id: beta}}],
    addToTeam: [[beta, cleo], `POST /teams/${beta}/members {"user_id":"${cleo}","team_id":"${beta}"}`, a.teamMember, {api_teams_invite_members: {team_id: beta}}],
    getTeamMembers: [[beta], `GET /teams/${beta}/members?${page}`, [a.teamMember]],
    getTeamMember: [[beta, cleo], `GET /teams/${beta}/members/${cleo}`, a.teamMember],
    removeFromTeam: [[beta, cleo], `DELETE /teams/${beta}/members/${cleo}`, done, {api_teams_remove_members: {team_id: beta}}],
    joinTeam: [[team('beta').invite_id], `POST /teams/members/invite?invite_id=${team('beta').invite_id}`, a.teamMember],
    deleteTeam: [[beta], `DELETE /teams/${beta}`, done, {api_teams_delete: undefined}],

    sendPasswordResetEmail: [['ben@example.org'], 'POST /users/password/reset/send {"email":"ben@example.org"}', done, {api_users_send_password_reset: undefined}],
    checkUserMfa: [['cleo'], 'POST /users/mfa {"login_id":"cleo"}', {mfa_required: Boolean}],
    login: [['lena', PASSWORD, {deviceId: device, ldapOnly: true}], `POST /users/login {"device_id":"${device}","login_id":"lena","password":"${PASSWORD}","token":"","ldap_only":"true"}`, a.user, {api_users_login: undefined, api_users_login_ldap: undefined}],
    loginById: [[ada, PASSWORD], `POST /users/login {"device_id":"","id":"${ada}","password":"${PASSWORD}","token":""}`, a.user, {api_users_login: undefined}],
    attachDevice: [[device], `PUT /users/sessions/device {"device_id":"${device}"}`, done],
    getSessions: [[ada], `GET /users/${ada}/sessions`, [a.session]],
    logout: [[], 'POST /users/logout', {ok: Boolean, status: Number, headers: Headers, url: String, text: String}, {api_users_logout: undefined}],
};

// Runs the rows in the order of the table, which they rely on. `books` is archived, then found
// among the archived channels, then restored, and `logout` comes last because it ends the session.
// A row that lists no events gets an empty record, so the operation must cause none.
test.each(Object.entries(operations))('%s', async (name, [args, request, shape, counted = {}]) => {
    // Setting the length empties the array that the callback holds. Without this, the requests of
    // the setup and of earlier rows would be compared as well.
    requests.length = 0;
    events.length = 0;
    // Called without the client as its `this`, like the URL builders above.
    const operation = client[name as Operation] as (...args: unknown[]) => Promise<unknown>;
    // A rejected call gives its error as the answer. That lets the row for `executeAppCall` expect
    // a `ServerRequestError`, while its request is still compared. In other rows, the error is
    // held against the expected shape like any answer. An operation that throws before it returns
    // a promise isn't caught here, and fails the test at once.
    const answer = await operation(...args).catch((refusal: unknown) => refusal);
    // Exactly one request is allowed, and its method, path, parameters and body must all match.
    // For `executeAppCall`, this shows that '/create' and 'submit' are joined to `/create/submit`,
    // and that the user agent 'web' is replaced by `mobile`.
    expect(requests).toEqual([request]);
    // The entries of the row have the form in which events are noted: a name, then the properties
    // or undefined. The order counts, so `createPost` must report the new post before the reply.
    // As names are keys, a row can't expect the same event twice.
    expect(events).toEqual(Object.entries(counted));
    // Comparing the list of faults with an empty one makes a failure show each of them. The second
    // argument adds the whole answer to the message.
    expect(findFaults(answer, shape), JSON.stringify(answer)).toEqual([]);
});
