import {RuntimeState} from '@/runtime_state';
import {normalizeProtocol, removeProtocol} from './links';

/** Kinds of links that open inside the app, and `OTHER` for the rest. */
export const DeepLinkTypes = {
    CHANNEL: 'channel',
    DMCHANNEL: 'dmchannel',
    GROUPCHANNEL: 'groupchannel',
    PERMALINK: 'permalink',
    PLUGIN: 'plugin',
    OTHER: 'other',
} as const;

/** The target of a link into the app's own server, with the names that the link contains. */
export type DeepLinkMatch =
    | {type: typeof DeepLinkTypes.CHANNEL; teamName: string; channelName: string}
    | {type: typeof DeepLinkTypes.PERMALINK; teamName: string; postId: string}
    | {type: typeof DeepLinkTypes.DMCHANNEL; teamName: string; userName: string}
    | {type: typeof DeepLinkTypes.GROUPCHANNEL; teamName: string; id: string}
    | {type: typeof DeepLinkTypes.PLUGIN; id: string};

/** The team name in permalinks without a team. It stands for the current team. */
export const PERMALINK_GENERIC_TEAM_NAME_REDIRECT = '_redirect';

const PATHS: ReadonlyArray<[DeepLinkMatch['type'], RegExp]> = [
    [DeepLinkTypes.CHANNEL, /^\/(?<teamName>[^/]+)\/channels\/(?<channelName>[^\s/?#]+)/],
    [DeepLinkTypes.PERMALINK, /^\/(?<teamName>[^/]+)\/pl\/(?<postId>\w+)/],
    [DeepLinkTypes.DMCHANNEL, /^\/(?<teamName>[^/]+)\/messages\/@(?<userName>[^\s/?#]+)/],
    [DeepLinkTypes.GROUPCHANNEL, /^\/(?<teamName>[^/]+)\/messages\/(?<id>[^\s/?#]+)/],
    [DeepLinkTypes.PLUGIN, /^\/plugins\/(?<id>[^/]+)\/\S/],
];

const SCHEME = /^(?:(?:https?|halvane):)?\/\//i;

/** Matches ".." segments. Browsers resolve them, so the link could leave the server's base path. */
const PARENT_SEGMENT = /[/\\](?:\.|%2e){2}(?:[/\\?#]|$)/i;

/** Returns the part of a link after the server's URL. A link that starts with "/" is relative to the server. */
export function pathOnServer(url: string, server = ''): string | undefined {
    const host = removeProtocol(server);
    const address = url.replace(SCHEME, '');
    const path = address.startsWith(`${host}/`) ? address.slice(host.length) : url;
    return path.startsWith('/') && !PARENT_SEGMENT.test(path) ? path : undefined;
}

/**
 * Returns the channel, post or plugin on the server that a link leads to, or null for any other link. A link that
 * starts with "/" is one into the server. The server may have a `siteUrl` besides the address that the app uses.
 */
export function matchDeepLink(url: string, serverUrl?: string | null, siteUrl?: string | null): DeepLinkMatch | null {
    for (const server of [serverUrl, siteUrl]) {
        const path = server ? pathOnServer(url, server) : undefined;
        for (const [type, pattern] of PATHS) {
            const names = path && pattern.exec(path)?.groups;
            if (names) {
                return {type, ...names} as DeepLinkMatch;
            }
        }
    }
    return null;
}

interface ParsedLink {
    url: string;
    match: DeepLinkMatch | null;
}

/**
 * Returns a link with its scheme in lower case (`url`), and its target in the app (`match`). Both are missing for an
 * empty link. `serverUrl` is by default that of the signed-in user.
 */
export function getURLAndMatch(link: string, serverUrl?: string, siteUrl?: string): Partial<ParsedLink> {
    const url = normalizeProtocol(link);
    return url ? {url, match: matchDeepLink(url, serverUrl || RuntimeState.currentServerUrl, siteUrl)} : {};
}
