/*
 * Collects functions that turn resource ids into absolute URLs, without sending a request. They
 * share the local helper `at`, which puts the client's base route in front of a path built with
 * the `path` tag. The returned object keeps no state besides the `api` it closes over, so a URL is
 * computed anew at the moment its function is called. The OAuth route is the exception that
 * bypasses the helper.
 */
import type {ClientCore} from './core';
import {type EncodedPath, path} from './path';

/** Builds the URLs of the server's resources. All of them are unused, except for `getWebSocketUrl`. */
export function resourceRoutes(api: ClientCore) {
    // Asks the client for its base route on every call instead of once, so a route function
    // created early still follows what the client returns later. The parameter is an
    // `EncodedPath`, so callers build it with the `path` tag.
    const at = (route: EncodedPath) => api.getBaseRoute() + route;
    return {
        getUsersRoute: () => at(path`/users`),
        getUserRoute: (userId: string) => at(path`/users/${userId}`),
        getPreferencesRoute: (userId: string) => at(path`/users/${userId}/preferences`),
        getUserThreadsRoute: (userId: string, teamId: string) => at(path`/users/${userId}/teams/${teamId}/threads`),
        getUserThreadRoute: (userId: string, teamId: string, threadId: string) =>
            at(path`/users/${userId}/teams/${teamId}/threads/${threadId}`),

        getTeamsRoute: () => at(path`/teams`),
        getTeamRoute: (teamId: string) => at(path`/teams/${teamId}`),
        getTeamNameRoute: (teamName: string) => at(path`/teams/name/${teamName}`),
        getTeamMembersRoute: (teamId: string) => at(path`/teams/${teamId}/members`),
        getTeamMemberRoute: (teamId: string, userId: string) => at(path`/teams/${teamId}/members/${userId}`),

        getChannelsRoute: () => at(path`/channels`),
        getChannelRoute: (channelId: string) => at(path`/channels/${channelId}`),
        getChannelMembersRoute: (channelId: string) => at(path`/channels/${channelId}/members`),
        // A membership has no id of its own here: the channel and the user together name it, as
        // team and user do for team members.
        getChannelMemberRoute: (channelId: string, userId: string) =>
            at(path`/channels/${channelId}/members/${userId}`),
        getSharedChannelsRoute: () => at(path`/sharedchannels`),

        getPostsRoute: () => at(path`/posts`),
        getPostRoute: (postId: string) => at(path`/posts/${postId}`),
        getReactionsRoute: () => at(path`/reactions`),
        getFilesRoute: () => at(path`/files`),
        getFileRoute: (fileId: string) => at(path`/files/${fileId}`),
        getEmojisRoute: () => at(path`/emoji`),
        getEmojiRoute: (emojiId: string) => at(path`/emoji/${emojiId}`),

        getBotsRoute: () => at(path`/bots`),
        getBotRoute: (userId: string) => at(path`/bots/${userId}`),
        getCommandsRoute: () => at(path`/commands`),
        getIncomingHooksRoute: () => at(path`/hooks/incoming`),
        getIncomingHookRoute: (hookId: string) => at(path`/hooks/incoming/${hookId}`),
        getOutgoingHooksRoute: () => at(path`/hooks/outgoing`),
        getOutgoingHookRoute: (hookId: string) => at(path`/hooks/outgoing/${hookId}`),
        // Built on `api.url` itself and not through `at`, unlike the OAuth app routes below, which
        // start from the base route.
        getOAuthRoute: () => `${api.url}/oauth`,
        getOAuthAppsRoute: () => at(path`/oauth/apps`),
        getOAuthAppRoute: (appId: string) => at(path`/oauth/apps/${appId}`),

        getBrandRoute: () => at(path`/brand`),
        // The timestamp is part of the query, so a new value gives a new URL and a browser does
        // not reuse the image cached under the last one. A timestamp of 17 ends the URL in
        // `/brand/image?t=17`.
        getBrandImageUrl: (timestamp: string | number) => at(path`/brand/image?t=${timestamp}`),
        getDataRetentionRoute: () => at(path`/data_retention`),
        getRolesRoute: () => at(path`/roles`),
        getTimezonesRoute: () => at(path`/system/timezones`),
        getRedirectLocationRoute: () => at(path`/redirect_location`),
        /** Begins with "http", which `openSocket` accepts. */
        getWebSocketUrl: () => at(path`/websocket`),
    };
}
