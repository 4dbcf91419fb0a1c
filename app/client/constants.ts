export const HEADER_AUTH = 'Authorization';
/** The scheme before the token in the "Authorization" header. */
export const HEADER_BEARER = 'BEARER';
export const HEADER_REQUESTED_WITH = 'X-Requested-With';
export const HEADER_USER_AGENT = 'User-Agent';
export const HEADER_X_CLUSTER_ID = 'X-Cluster-Id';
export const HEADER_X_CSRF_TOKEN = 'X-CSRF-Token';
/** The response header with the token of a new session. */
export const HEADER_TOKEN = 'Token';
/** The response header with the server's version. */
export const HEADER_X_VERSION_ID = 'X-Version-Id';

/** How many posts are loaded before and after the first unread one. */
export const DEFAULT_LIMIT_BEFORE = 30;
export const DEFAULT_LIMIT_AFTER = 30;

export const PER_PAGE_DEFAULT = 60;
