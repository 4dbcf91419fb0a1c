import {cleanUrlForLogging} from '@/utils/clean_url_for_logging';
import {parseJson} from '@/utils/json';

interface ErrorFields {
    message?: string;
    url: string;
    /** The text to show when the app has its own message for the error. */
    intl?: {id: string; defaultMessage: string};
    server_error_id?: string;
    /** The status in the server's own error. */
    status_code?: number;
    /** The status of the response, which can also come from a proxy or the server's router. */
    responseStatus?: number;
    /** The underlying error: a network error, or a `SyntaxError` for a response that isn't JSON. */
    details?: unknown;
}

/** The error of every failed server call. */
export class ServerRequestError extends Error {
    url: string;
    intl?: ErrorFields['intl'];
    server_error_id?: string;
    status_code?: number;
    responseStatus?: number;
    details?: unknown;

    constructor(
        serverUrl: string,
        {message = '', url, intl, server_error_id, status_code, responseStatus, details}: ErrorFields,
    ) {
        // The stack includes the URL, which helps in error reports. Users only see `message`.
        super(`${message}: ${cleanUrlForLogging(serverUrl, url)}`);
        // Copies and `JSON.stringify` skip the built-in `message` of errors. Declaring a field isn't enough: Node.js 20 and
        // browsers of its time ignore that after a few errors.
        Object.defineProperty(this, 'message', {value: message, enumerable: true});
        this.url = url;
        this.intl = intl;
        this.server_error_id = server_error_id;
        this.status_code = status_code;
        this.responseStatus = responseStatus;
        this.details = details;
    }
}

/** Returns the server's error id, or an empty text for other errors. */
export const serverErrorId = (error: unknown): string =>
    (error instanceof ServerRequestError && error.server_error_id) || '';

/** The error id with which the host responds when it can't reach the chat server. */
const SERVER_UNREACHABLE = 'host.server_unreachable';

/** Whether the request got no complete response from the server. */
export const isNetworkError = (error: unknown): boolean =>
    error instanceof ServerRequestError &&
    (error.server_error_id === SERVER_UNREACHABLE ||
        (error.details !== undefined && !(error.details instanceof SyntaxError)));

/** The statuses with which a proxy responds when it can't reach the server. */
export const PROXY_ERRORS = [502, 503, 504];

/** Throws if a proxy responded in place of the server. The server's own errors have an id. */
export function throwIfUnreachable({status, text}: {status: number; text: string}): void {
    if (PROXY_ERRORS.includes(status) && !Object(parseJson(text)).id) {
        throw new Error(`A proxy responded with status ${status}.`);
    }
}

const BAD_GATEWAY = 502;
const GATEWAY_TIMEOUT = 504;

/** Whether the answer didn't come in time. The server may have received the request, and still be working on it. */
export const mayStillRun = (error: unknown): boolean =>
    error instanceof ServerRequestError &&
    (error.responseStatus === BAD_GATEWAY ||
        error.responseStatus === GATEWAY_TIMEOUT ||
        (error.details instanceof DOMException && error.details.name === 'TimeoutError'));

const UNAUTHORIZED = 401;

/** Whether the server has rejected the session or, on a login route, the password. */
export const isUnauthorized = (error: unknown): error is ServerRequestError =>
    error instanceof ServerRequestError && error.status_code === UNAUTHORIZED;

const NOT_FOUND = 404;

/** Whether the server responded that the resource doesn't exist, or is hidden from the user. */
export const isNotFound = (error: unknown): boolean =>
    error instanceof ServerRequestError && error.status_code === NOT_FOUND;

const TOO_MANY_REQUESTS = 429;
const INTERNAL_ERROR = 500;
/** The status for features that are switched off. */
const NOT_IMPLEMENTED = 501;

const isRefusal = (status: number): boolean => status < INTERNAL_ERROR && status !== TOO_MANY_REQUESTS;

/**
 * Whether a plugin refused the request or isn't installed. Then the response is often a text or page, which has no
 * `status_code`. Elsewhere, such a response comes from a proxy and may be temporary.
 */
const isRefusedByPlugin = ({url, responseStatus = 0}: ServerRequestError): boolean =>
    url.includes('/plugins/') && responseStatus >= 400 && isRefusal(responseStatus);

/**
 * Whether a retry would fail in the same way. False for network errors, overload and faults of the server. True for
 * errors that come from no server call.
 */
export const isPermanentError = (error: unknown): boolean =>
    !(error instanceof ServerRequestError) ||
    (error.status_code !== undefined && (isRefusal(error.status_code) || error.status_code === NOT_IMPLEMENTED)) ||
    isRefusedByPlugin(error);
