import {RuntimeState} from '@/runtime_state';
import {normalizeProtocol, removeProtocol} from './links';

/** Kinds of links that open inside the app. */
export const DeepLinkTypes = {
    CHANNEL: 'channel',
    DMCHANNEL: 'dmchannel',
    GROUPCHANNEL: 'groupchannel',
    PERMALINK: 'permalink',
    PLUGIN: 'plugin',
    OTHER: 'other',
} as const;

/** What a link into the app's own server leads to, as the link names it. */
export type DeepLinkMatch =
    | {type: typeof DeepLinkTypes.CHANNEL; teamName: string; channelName: string}
    | {type: typeof DeepLinkTypes.PERMALINK; teamName: string; postId: string}
    | {type: typeof DeepLinkTypes.DMCHANNEL; teamName: string; userName: string}
    | {type: typeof DeepLinkTypes.GROUPCHANNEL; teamName: string; id: string}
    | {type: typeof DeepLinkTypes.PLUGIN; id: string};

/** Stands for the current team in permalinks that name none. */
export const PERMALINK_GENERIC_TEAM_NAME_REDIRECT = '_redirect';

const PATHS: ReadonlyArray<[DeepLinkMatch['type'], RegExp]> = [
    [DeepLinkTypes.CHANNEL, /^\/(?<teamName>[^/]+)\/channels\/(?<channelName>\S+)/],
    [DeepLinkTypes.PERMALINK, /^\/(?<teamName>[^/]+)\/pl\/(?<postId>\w+)/],
    [DeepLinkTypes.DMCHANNEL, /^\/(?<teamName>[^/]+)\/messages\/@(?<userName>\S+)/],
    [DeepLinkTypes.GROUPCHANNEL, /^\/(?<teamName>[^/]+)\/messages\/(?<id>\S+)/],
    [DeepLinkTypes.PLUGIN, /^\/plugins\/(?<id>[^/]+)\/\S/],
];

const SCHEME = /^(?:(?:https?|halvane):)?\/\//i;

/** Browsers resolve such a path, and may end up beside the server's own address. */
const CLIMBS = /[/\\](?:\.|%2e){2}(?:[/\\?#]|$)/i;

/** The part of a link below the server's address. A link that begins with "/" is relative to that address. */
function pathOnServer(url: string, server: string): string | undefined {
    const host = removeProtocol(server);
    const address = url.replace(SCHEME, '');
    const path = address.startsWith(`${host}/`) ? address.slice(host.length) : url;
    return path.startsWith('/') && !CLIMBS.test(path) ? path : undefined;
}

export function matchDeepLink(url: string, serverUrl?: string | null, siteUrl?: string | null): DeepLinkMatch | null {
    const server = serverUrl || siteUrl;
    const path = server && pathOnServer(url, server);
    if (path) {
        for (const [type, pattern] of PATHS) {
            const names = pattern.exec(path)?.groups;
            if (names) {
                return {type, ...names} as DeepLinkMatch;
            }
        }
    }
    return null;
}

interface ReadLink {
    url: string;
    match: DeepLinkMatch | null;
}

/** Reads a link from elsewhere; one without a server given is read against the one that the user is signed in to. */
export function getURLAndMatch(link: string, serverUrl?: string, siteUrl?: string): Partial<ReadLink> {
    const url = normalizeProtocol(link);
    return url ? {url, match: matchDeepLink(url, serverUrl || RuntimeState.currentServerUrl, siteUrl)} : {};
}
