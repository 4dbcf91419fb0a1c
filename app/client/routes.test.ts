import type {Fetch} from '@platform/http';
import {expect, test} from 'vitest';
import {type Client, createClient} from './client';
import type {ClientCore} from './core';

type Resources = Omit<Client, keyof ClientCore>;
type Operation = {
    [K in keyof Resources]: Resources[K] extends (...args: never[]) => Promise<unknown> ? K : never;
}[keyof Resources];

/** What the operation is given, what it sends (its body as JSON), and the events it counts, in order. */
type Row = [args: unknown[], request: string, events?: Record<string, object | undefined>];

const SERVER = 'https://chat.example';

const user = 'user1';
const team = 'team1';
const channel = 'channel1';
const category = 'category1';
const post = 'post1';
const file = 'file1';
const emoji = 'emoji1';
const remote = 'remote1';
const device = 'android_rn:device1';
const now = 1700000000000;

const categories = `/users/me/teams/${team}/channels/categories`;
const threads = `/users/${user}/teams/${team}/threads`;
const posts = `/channels/${channel}/posts`;
const flags = 'skipFetchThreads=false&collapsedThreads=false&collapsedThreadsExtended=false';
const page = 'page=0&per_page=60';

// biome-ignore format: one operation a line
const table: Record<Operation, Row> = {
    executeAppCall: [[{path: '/create', context: {app_id: 'app1', user_agent: 'web'}}, 'submit'], `POST ${SERVER}/plugins/com.halvane.apps/api/v1/call {"path":"/create/submit","context":{"app_id":"app1","user_agent":"mobile"}}`],
    getAppsBindings: [[user, channel, team], `GET ${SERVER}/plugins/com.halvane.apps/api/v1/bindings?user_id=${user}&channel_id=${channel}&team_id=${team}&user_agent=mobile`],

    getBot: [[user], `GET /bots/${user}`],
    getBots: [[], `GET /bots?${page}`],
    getBotsIncludeDeleted: [[], `GET /bots?include_deleted=true&${page}`],

    getCalls: [[], `GET ${SERVER}/plugins/com.halvane.calls/channels`],
    getCallsConfig: [[], `GET ${SERVER}/plugins/com.halvane.calls/config`],
    enableChannelCalls: [[channel], `POST ${SERVER}/plugins/com.halvane.calls/${channel} {"enabled":true}`],
    disableChannelCalls: [[channel], `POST ${SERVER}/plugins/com.halvane.calls/${channel} {"enabled":false}`],

    getChannelCategories: [[user, team], `GET ${categories}`],
    getChannelCategory: [[user, team, category], `GET ${categories}/${category}`],
    createChannelCategory: [[user, team, {display_name: 'Work'}], `POST ${categories} {"display_name":"Work"}`],
    updateChannelCategory: [[user, team, {id: category}], `PUT ${categories}/${category} {"id":"${category}"}`],
    updateChannelCategories: [[user, team, [{id: category}]], `PUT ${categories} [{"id":"${category}"}]`],
    updateChannelCategoryOrder: [[user, team, [category]], `PUT ${categories}/order ["${category}"]`],
    deleteChannelCategory: [[user, team, category], `DELETE ${categories}/${category}`],

    getMyChannelMember: [[channel], `GET /channels/${channel}/members/me`],
    getMyChannelMembers: [[team], `GET /users/me/teams/${team}/channels/members`],
    getChannelMember: [[channel, user], `GET /channels/${channel}/members/${user}`],
    getChannelMembers: [[channel], `GET /channels/${channel}/members?${page}`],
    getChannelMembersByIds: [[channel, [user]], `POST /channels/${channel}/members/ids ["${user}"]`],
    addToChannel: [[user, channel], `POST /channels/${channel}/members {"user_id":"${user}","channel_id":"${channel}","post_root_id":""}`, {api_channels_add_member: {channel_id: channel}}],
    removeFromChannel: [[user, channel], `DELETE /channels/${channel}/members/${user}`, {api_channels_remove_member: {channel_id: channel}}],
    updateChannelNotifyProps: [[{channel_id: channel, user_id: user, push: 'all'}], `PUT /channels/${channel}/members/${user}/notify_props {"channel_id":"${channel}","user_id":"${user}","push":"all"}`, {api_users_update_channel_notifications: {channel_id: channel}}],
    viewMyChannel: [[channel, ''], `POST /channels/members/me/view {"channel_id":"${channel}","prev_channel_id":"","collapsed_threads_supported":true}`],

    getAllChannels: [[], `GET /channels?${page}&not_associated_to_group=&exclude_default_channels=false&include_total_count=false`],
    getChannels: [[team], `GET /teams/${team}/channels?${page}`],
    getArchivedChannels: [[team], `GET /teams/${team}/channels/deleted?${page}`],
    getMyChannels: [[team, true, now], `GET /users/me/teams/${team}/channels?include_deleted=true&last_delete_at=${now}`],
    autocompleteChannels: [[team, 'a&b'], `GET /teams/${team}/channels/autocomplete?name=a%26b`],
    autocompleteChannelsForSearch: [[team, 'to'], `GET /teams/${team}/channels/search_autocomplete?name=to`],
    searchChannels: [[team, 'to'], `POST /teams/${team}/channels/search {"term":"to"}`],
    searchArchivedChannels: [[team, 'to'], `POST /teams/${team}/channels/search_archived {"term":"to"}`],
    getChannel: [[channel], `GET /channels/${channel}`, {api_channel_get: {channel_id: channel}}],
    getChannelByName: [[team, 'town', true], `GET /teams/${team}/channels/name/town?include_deleted=true`],
    getChannelByNameAndTeamName: [['core', 'town'], 'GET /teams/name/core/channels/name/town?include_deleted=false', {api_channel_get_by_name_and_teamName: {channel_name: 'town', team_name: 'core', include_deleted: false}}],
    getChannelStats: [[channel], `GET /channels/${channel}/stats`],
    getChannelTimezones: [[channel], `GET /channels/${channel}/timezones`],
    getChannelMemberCountsByGroup: [[channel, true], `GET /channels/${channel}/member_counts_by_group?include_timezones=true`],
    createChannel: [[{team_id: team}], `POST /channels {"team_id":"${team}"}`, {api_channels_create: {team_id: team}}],
    createDirectChannel: [[[user, 'user2']], `POST /channels/direct ["${user}","user2"]`, {api_channels_create_direct: undefined}],
    createGroupChannel: [[[user, 'user2']], `POST /channels/group ["${user}","user2"]`, {api_channels_create_group: undefined}],
    updateChannel: [[{id: channel}], `PUT /channels/${channel} {"id":"${channel}"}`, {api_channels_update: {channel_id: channel}}],
    patchChannel: [[channel, {header: 'Hi'}], `PUT /channels/${channel}/patch {"header":"Hi"}`, {api_channels_patch: {channel_id: channel}}],
    updateChannelPrivacy: [[channel, 'P'], `PUT /channels/${channel}/privacy {"privacy":"P"}`, {api_channels_update_privacy: {channel_id: channel, privacy: 'P'}}],
    convertChannelToPrivate: [[channel], `POST /channels/${channel}/convert`, {api_channels_convert_to_private: {channel_id: channel}}],
    deleteChannel: [[channel], `DELETE /channels/${channel}`, {api_channels_delete: {channel_id: channel}}],
    unarchiveChannel: [[channel], `POST /channels/${channel}/restore`, {api_channels_unarchive: {channel_id: channel}}],

    createCustomEmoji: [[{name: 'wave'}, new Blob(['gif'])], 'POST /emoji [image=Blob, emoji={"name":"wave"}]', {api_emoji_custom_add: undefined}],
    getCustomEmoji: [[emoji], `GET /emoji/${emoji}`],
    getCustomEmojiByName: [['wave'], 'GET /emoji/name/wave'],
    getCustomEmojis: [[], `GET /emoji?${page}&sort=`],
    deleteCustomEmoji: [[emoji], `DELETE /emoji/${emoji}`, {api_emoji_custom_delete: undefined}],
    searchCustomEmoji: [['wa', {prefix_only: true}], 'POST /emoji/search {"term":"wa","prefix_only":true}'],
    autocompleteCustomEmoji: [['wa'], 'GET /emoji/autocomplete?name=wa'],

    getFilePublicLink: [[file], `GET /files/${file}/link`],

    ping: [[], `GET /system/ping?time=${now}`],
    getClientConfigOld: [[], 'GET /config/client?format=old'],
    logClientError: [['Oops'], 'POST /logs {"message":"Oops","level":"ERROR"}'],
    getTimezones: [[], 'GET /system/timezones'],
    getRolesByNames: [[['system_user']], 'POST /roles/names ["system_user"]'],
    getGlobalDataRetentionPolicy: [[], 'GET /data_retention/policy'],
    getTeamDataRetentionPolicies: [[user], `GET /users/${user}/data_retention/team_policies?${page}`],
    getChannelDataRetentionPolicies: [[user], `GET /users/${user}/data_retention/channel_policies?${page}`],
    getOpenGraphMetadata: [['https://a.example'], 'POST /opengraph {"url":"https://a.example"}'],
    getRedirectLocation: [['https://a.example'], 'GET /redirect_location?url=https%3A%2F%2Fa.example'],

    getGroups: [[], `GET /groups?filter_allow_reference=false&${page}&since=0`],
    getGroupsByUserId: [[user], `GET /users/${user}/groups`],
    getAllGroupsAssociatedToTeam: [[team, true], `GET /teams/${team}/groups?paginate=false&filter_allow_reference=true`],
    getAllGroupsAssociatedToChannelsInTeam: [[team, true], `GET /teams/${team}/groups_by_channels?paginate=false&filter_allow_reference=true`],
    getAllGroupsAssociatedToChannel: [[channel, true], `GET /channels/${channel}/groups?paginate=false&filter_allow_reference=true`],

    getCommandsList: [[team], `GET /commands?team_id=${team}`],
    getAutocompleteCommandsList: [[team], `GET /teams/${team}/commands/autocomplete?${page}`],
    getCommandAutocompleteSuggestionsList: [['/jira c', team, {channel_id: channel}], `GET /teams/${team}/commands/autocomplete_suggestions?channel_id=${channel}&user_input=%2Fjira%20c`],
    executeCommand: [['/away', {channel_id: channel}], `POST /commands/execute {"command":"/away","channel_id":"${channel}"}`, {api_integrations_used: undefined}],
    addCommand: [[{trigger: 'hi'}], 'POST /commands {"trigger":"hi"}', {api_integrations_created: undefined}],
    submitInteractiveDialog: [[{callback_id: 'c'}], 'POST /actions/dialogs/submit {"callback_id":"c"}', {api_interactive_messages_dialog_submitted: undefined}],

    createPost: [[{channel_id: channel, root_id: post}], `POST /posts {"channel_id":"${channel}","root_id":"${post}"}`, {api_posts_create: {channel_id: channel}, api_posts_replied: {channel_id: channel}}],
    updatePost: [[{id: post, channel_id: channel}], `PUT /posts/${post} {"id":"${post}","channel_id":"${channel}"}`, {api_posts_update: {channel_id: channel}}],
    patchPost: [[{id: post, channel_id: channel}], `PUT /posts/${post}/patch {"id":"${post}","channel_id":"${channel}"}`, {api_posts_patch: {channel_id: channel}}],
    deletePost: [[post], `DELETE /posts/${post}`, {api_posts_delete: undefined}],
    getPost: [[post], `GET /posts/${post}`],
    getPostThread: [[post, false, true], `GET /posts/${post}/thread?skipFetchThreads=true&collapsedThreads=true&collapsedThreadsExtended=false`],
    getFileInfosForPost: [[post], `GET /posts/${post}/files/info`],
    pinPost: [[post], `POST /posts/${post}/pin`, {api_posts_pin: undefined}],
    unpinPost: [[post], `POST /posts/${post}/unpin`, {api_posts_unpin: undefined}],
    markPostAsUnread: [[user, post], `POST /users/${user}/posts/${post}/set_unread {"collapsed_threads_supported":true}`, {api_post_set_unread_post: undefined}],
    getPosts: [[channel], `GET ${posts}?${page}&${flags}`],
    getPostsSince: [[channel, now], `GET ${posts}?since=${now}&${flags}`],
    getPostsBefore: [[channel, post], `GET ${posts}?before=${post}&${page}&${flags}`, {api_posts_get_before: {channel_id: channel}}],
    getPostsAfter: [[channel, post], `GET ${posts}?after=${post}&${page}&${flags}`, {api_posts_get_after: {channel_id: channel}}],
    getPostsUnread: [[channel, user], `GET /users/${user}${posts}/unread?limit_before=30&limit_after=30&${flags}`],
    getPinnedPosts: [[channel], `GET /channels/${channel}/pinned`, {api_posts_get_pinned: {channel_id: channel}}],
    getFlaggedPosts: [[user], `GET /users/${user}/posts/flagged?channel_id=&team_id=&${page}`, {api_posts_get_flagged: {team_id: ''}}],
    searchPostsWithParams: [['', {terms: 'hi'}], 'POST /posts/search {"terms":"hi"}', {api_posts_search: {team_id: ''}}],
    searchPosts: [[team, 'hi', true], `POST /teams/${team}/posts/search {"terms":"hi","is_or_search":true}`, {api_posts_search: {team_id: team}}],
    doPostActionWithCookie: [[post, 'a/b', 'cookie', 'red'], `POST /posts/${post}/actions/a%2Fb {"selected_option":"red","cookie":"cookie"}`, {api_interactive_messages_menu_selected: undefined}],
    doPostAction: [[post, 'a'], `POST /posts/${post}/actions/a {"selected_option":""}`, {api_interactive_messages_button_clicked: undefined}],

    getMyPreferences: [[], 'GET /users/me/preferences'],
    savePreferences: [[user, [{name: 'theme'}]], `PUT /users/${user}/preferences [{"name":"theme"}]`],
    deletePreferences: [[user, [{name: 'theme'}]], `POST /users/${user}/preferences/delete [{"name":"theme"}]`],

    getProfiles: [[0, 60, {page: 2, active: true}], 'GET /users?page=2&per_page=60&active=true', {api_profiles_get: undefined}],
    getProfilesByIds: [[[user], {since: now}], `POST /users/ids?since=${now} ["${user}"]`, {api_profiles_get_by_ids: undefined}],
    getProfilesByUsernames: [[['ann']], 'POST /users/usernames ["ann"]', {api_profiles_get_by_usernames: undefined}],
    getProfilesInTeam: [[team, 0, 60, '', {page: 2}], `GET /users?page=0&in_team=${team}&per_page=60&sort=`, {api_profiles_get_in_team: {team_id: team, sort: ''}}],
    getProfilesNotInTeam: [[team, true], `GET /users?not_in_team=${team}&${page}&group_constrained=true`, {api_profiles_get_not_in_team: {team_id: team, group_constrained: true}}],
    getProfilesWithoutTeam: [[], `GET /users?without_team=1&${page}`, {api_profiles_get_without_team: undefined}],
    getProfilesInChannel: [[channel], `GET /users?in_channel=${channel}&${page}&sort=`, {api_profiles_get_in_channel: {channel_id: channel}}],
    getProfilesInGroupChannels: [[[channel]], `POST /users/group_channels ["${channel}"]`, {api_profiles_get_in_group_channels: {channelsIds: [channel]}}],
    getProfilesNotInChannel: [[team, channel, false], `GET /users?in_team=${team}&not_in_channel=${channel}&${page}`, {api_profiles_get_not_in_channel: {team_id: team, channel_id: channel, group_constrained: false}}],

    addReaction: [[user, post, 'wave'], `POST /reactions {"user_id":"${user}","post_id":"${post}","emoji_name":"wave"}`, {api_reactions_save: {post_id: post}}],
    removeReaction: [[user, post, '+1'], `DELETE /users/${user}/posts/${post}/reactions/%2B1`, {api_reactions_delete: {post_id: post}}],
    getReactionsForPost: [[post], `GET /posts/${post}/reactions`],

    login: [['ann', 'secret', '', device, true], `POST /users/login {"device_id":"${device}","login_id":"ann","password":"secret","token":"","ldap_only":"true"}`, {api_users_login: undefined, api_users_login_ldap: undefined}],
    loginById: [[user, 'secret'], `POST /users/login {"device_id":"","id":"${user}","password":"secret","token":""}`, {api_users_login: undefined}],
    logout: [[], 'POST /users/logout', {api_users_logout: undefined}],
    checkUserMfa: [['ann'], 'POST /users/mfa {"login_id":"ann"}'],
    attachDevice: [[device], `PUT /users/sessions/device {"device_id":"${device}"}`],
    getSessions: [[user], `GET /users/${user}/sessions`],
    sendPasswordResetEmail: [['a@b.example'], 'POST /users/password/reset/send {"email":"a@b.example"}', {api_users_send_password_reset: undefined}],

    getRemoteClusterInfo: [[remote], `GET /sharedchannels/remote_info/${remote}`],
    getSharedChannels: [[team], `GET /sharedchannels/${team}?${page}`],

    getStatusesByIds: [[[user]], `POST /users/status/ids ["${user}"]`],
    getStatus: [[user], `GET /users/${user}/status`],
    updateStatus: [[{user_id: user, status: 'dnd'}], `PUT /users/${user}/status {"user_id":"${user}","status":"dnd"}`],
    updateCustomStatus: [[{emoji: 'tea'}], 'PUT /users/me/status/custom {"emoji":"tea"}'],
    unsetCustomStatus: [[], 'DELETE /users/me/status/custom'],
    removeRecentCustomStatus: [[{emoji: 'tea'}], 'POST /users/me/status/custom/recent/delete {"emoji":"tea"}'],

    getTeams: [[0, 60, true], `GET /teams?${page}&include_total_count=true`],
    getTeam: [[team], `GET /teams/${team}`],
    getTeamByName: [['core'], 'GET /teams/name/core', {api_teams_get_team_by_name: undefined}],
    getTeamsForUser: [[user], `GET /users/${user}/teams`],
    getTeamStats: [[team], `GET /teams/${team}/stats`],
    getMyTeams: [[], 'GET /users/me/teams'],
    getMyTeamMembers: [[], 'GET /users/me/teams/members'],
    getMyTeamUnreads: [[], 'GET /users/me/teams/unread'],
    createTeam: [[{name: 'core'}], 'POST /teams {"name":"core"}', {api_teams_create: undefined}],
    updateTeam: [[{id: team}], `PUT /teams/${team} {"id":"${team}"}`, {api_teams_update_name: {team_id: team}}],
    patchTeam: [[{id: team}], `PUT /teams/${team}/patch {"id":"${team}"}`, {api_teams_patch_name: {team_id: team}}],
    deleteTeam: [[team], `DELETE /teams/${team}`, {api_teams_delete: undefined}],
    getTeamMembers: [[team], `GET /teams/${team}/members?${page}`],
    getTeamMember: [[team, user], `GET /teams/${team}/members/${user}`],
    addToTeam: [[team, user], `POST /teams/${team}/members {"user_id":"${user}","team_id":"${team}"}`, {api_teams_invite_members: {team_id: team}}],
    joinTeam: [['invite1'], 'POST /teams/members/invite?invite_id=invite1'],
    removeFromTeam: [[team, user], `DELETE /teams/${team}/members/${user}`, {api_teams_remove_members: {team_id: team}}],

    getTermsOfService: [[], 'GET /terms_of_service'],
    updateMyTermsOfServiceStatus: [['terms1', true], 'POST /users/me/terms_of_service {"termsOfServiceId":"terms1","accepted":true}'],

    getUserThreads: [[user, team], `GET ${threads}?before=&after=&pageSize=60&extended=false&deleted=false&unread=false&since=0`],
    getUserThread: [[user, team, post, true], `GET ${threads}/${post}?extended=true`],
    updateThreadsReadForUser: [[user, team], `PUT ${threads}/read`],
    updateThreadReadForUser: [[user, team, post, now], `PUT ${threads}/${post}/read/${now}`],
    updateThreadFollowForUser: [[user, team, post, false], `DELETE ${threads}/${post}/following`],

    getMe: [[], 'GET /users/me'],
    getUser: [[user], `GET /users/${user}`],
    getUserByUsername: [['../me'], 'GET /users/username/..%2Fme'],
    getUserByEmail: [['a@b.example'], 'GET /users/email/a%40b.example'],
    getKnownUsers: [[], 'GET /users/known', {api_get_known_users: undefined}],
    autocompleteUsers: [['an', team, channel], `GET /users/autocomplete?in_team=${team}&in_channel=${channel}&name=an&limit=25`],
    searchUsers: [['an', {team_id: team}], `POST /users/search {"term":"an","team_id":"${team}"}`, {api_search_users: undefined}],
    createUser: [[{username: 'ann'}, 'token1', ''], 'POST /users?t=token1 {"username":"ann"}', {api_users_create: undefined}],
    patchMe: [[{nickname: 'A'}], 'PUT /users/me/patch {"nickname":"A"}'],
    patchUser: [[{id: user}], `PUT /users/${user}/patch {"id":"${user}"}`, {api_users_patch: undefined}],
    updateUser: [[{id: user}], `PUT /users/${user} {"id":"${user}"}`, {api_users_update: undefined}],
    demoteUserToGuest: [[user], `POST /users/${user}/demote`, {api_users_demote_user_to_guest: undefined}],
    setDefaultProfileImage: [[user], `DELETE /users/${user}/image`, {api_users_set_default_profile_picture: undefined}],
};

const answer: Fetch = async () => new Response('{}');

const textOf = (body: RequestInit['body']) =>
    body instanceof FormData
        ? ` [${[...body].map(([name, value]) => `${name}=${value instanceof Blob ? 'Blob' : value}`).join(', ')}]`
        : body
          ? ` ${body}`
          : '';

test.each(Object.entries(table))('%s', async (name, [args, request, events = {}]) => {
    const requests: string[] = [];
    const counted: Array<[string, object | undefined]> = [];
    const client = createClient({
        now: () => now,
        trackAPI: (event, properties) => counted.push([event, properties]),
        fetch: (url, init) => {
            requests.push(`${init.method?.toUpperCase()} ${url.replace(`${SERVER}/api/v4`, '')}${textOf(init.body)}`);
            return answer(url, init);
        },
    });
    client.setUrl(SERVER);
    client.setEnableLogging(true);

    const operation = client[name as Operation] as (...args: unknown[]) => Promise<unknown>;
    await operation(...args);
    expect(requests).toEqual([request]);
    expect(counted).toEqual(Object.entries(events));
});
