import {cleanUrlForLogging} from '@/utils/clean_url_for_logging';

interface Failure {
    message?: string;
    url: string;
    /** The text to show, for a failure that the app has its own words for. */
    intl?: {id: string; defaultMessage: string};
    server_error_id?: string;
    status_code?: number;
    /** What went wrong below: the network's failure, or that of reading the answer. */
    details?: unknown;
}

/** The failure of a call to the server, whatever its cause. */
export class ServerRequestError extends Error {
    // Declared anew because an error's own message is left out where errors are written as JSON.
    override message: string;
    url: string;
    intl?: Failure['intl'];
    server_error_id?: string;
    status_code?: number;
    details?: unknown;

    constructor(serverUrl: string, {message = '', url, intl, server_error_id, status_code, details}: Failure) {
        // The stack keeps this text, for reports; the field is for people.
        super(`${message}: ${cleanUrlForLogging(serverUrl, url)}`);
        this.message = message;
        this.url = url;
        this.intl = intl;
        this.server_error_id = server_error_id;
        this.status_code = status_code;
        this.details = details;
    }
}

/** What the server calls an error. Empty for one that is not the server's. */
export const serverErrorId = (error: unknown): string =>
    (error instanceof ServerRequestError && error.server_error_id) || '';

/** The answer of the host between the app and a server that is not there. */
const SERVER_UNREACHABLE = 'host.server_unreachable';

/** Whether the server was not reached, or broke off, as opposed to having answered something. */
export const isNetworkFailure = (error: unknown): boolean =>
    error instanceof ServerRequestError &&
    (error.server_error_id === SERVER_UNREACHABLE ||
        (error.details !== undefined && !(error.details instanceof SyntaxError)));

const NOT_FOUND = 404;

/** Whether the server has no such thing, or none that the user may see. */
export const isMissing = (error: unknown): boolean =>
    error instanceof ServerRequestError && error.status_code === NOT_FOUND;

const TOO_MANY_REQUESTS = 429;
const OUT_OF_ORDER = 500;

/** Whether the same request would get the same answer, as opposed to a server that is out of reach or out of order. */
export const isAnswered = (error: unknown): boolean =>
    !(error instanceof ServerRequestError) ||
    (error.status_code !== undefined && error.status_code < OUT_OF_ORDER && error.status_code !== TOO_MANY_REQUESTS);
