/**
 * Reduces a URL to a form for logs that shows which route was called but not for what. The path is
 * split at its slashes, and a segment stays only if this set contains it exactly, in the same
 * case. Other segments are hidden by default, so the word of a new route shows as `<filtered>`
 * until it is added here.
 */
const API_WORDS = new Set(
    `api v4 users teams scheme name members channels posts reactions commands files preferences hooks incoming outgoing
    oauth apps emoji brand image data_retention jobs plugins roles system timezones schemes redirect_location patch mfa
    password reset send active verify terms_of_service login logout ids usernames me username email default sessions
    revoke all device status search switch authorized authorize deauthorize tokens disable enable exists unread invite
    batch stats import schemeRoles direct group convert view search_autocomplete thread info flagged pinned pin unpin
    opengraph actions thumbnail preview link delete logs ping config client license websocket webrtc token regen_token
    autocomplete execute regen_secret policy type cancel reload environment s3_test file caches invalidate database
    recycle compliance reports cluster ldap test sync saml certificate public private idp elasticsearch purge_indexes
    analytics old webapp fake`.split(/\s+/),
);

/**
 * Returns the path of a URL without ids, names and parameters: "https://a.org/api/v4/users/x1?page=2" gives
 * "/api/v4/users/<filtered>?<filtered>". The URL must start with `serverUrl`.
 */
export function cleanUrlForLogging(serverUrl: string, url: string): string {
    // `query` stays undefined only if there is no "?", which the last line relies on: "/posts?"
    // still gives "/posts?<filtered>".
    const [route = '', query] = url.slice(serverUrl.length).split('?', 2);
    // Empty segments are kept, so the leading slash survives the split and join.
    const cleaned = route
        .split('/')
        .map(segment => (!segment || API_WORDS.has(segment) ? segment : '<filtered>'))
        .join('/');
    return query === undefined ? cleaned : `${cleaned}?<filtered>`;
}
