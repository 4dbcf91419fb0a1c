import {getCookie} from '@platform/cookies';
import {type Fetch, type HttpResponse, request} from '@platform/http';
import {ServerRequestError, throwIfUnreachable} from '@/model/server_error';
import {semverFromServerVersion} from '../utils/version';
import {ClientState, type RequestOptions} from './client_state';
import {HEADER_TOKEN, HEADER_X_CLUSTER_ID, HEADER_X_VERSION_ID} from './constants';
import type {EncodedPath} from './path';
import {buildQueryString, type Query} from './query';
import type {Shape} from './shape';

type EventProperties = Record<string, unknown>;

/** The functions that a client calls. Tests replace them. */
export interface ClientEnvironment {
    /** Defaults to the platform's `fetch`. */
    fetch?: Fetch;
    getCookie: (url: string, name: string) => Promise<string | undefined>;
    now: () => number;
    /** Headers from the build configuration. They override all others. */
    customHeaders: Record<string, string>;
    trackAPI: (event: string, properties?: EventProperties) => void;
    onServerVersionChanged: (version: string) => void;
}

interface FetchResult<T> {
    response: HttpResponse;
    headers: Headers;
    data: T;
}

const CSRF_COOKIE = 'HVCSRF';

/** The server sends its time in whole seconds. */
const DATE_PRECISION_MS = 1000;

const INVALID_RESPONSE = {
    message: 'Received invalid response from the server.',
    intl: {id: 'mobile.request.invalid_response', defaultMessage: 'Received invalid response from the server.'},
};

const NO_CERTIFICATE = {
    message: 'You need to use a valid client certificate in order to connect to Corvantis',
    status_code: 401,
};

/**
 * Sends requests and checks the responses. The operations of every resource are built on it. Every failure throws a
 * `ServerRequestError`. The session token, the server's version and its clock are read from the responses. After a
 * redirect from "http" to "https", the server URL changes, too.
 */
export class ClientCore extends ClientState {
    readonly environment: ClientEnvironment;

    constructor(environment: Partial<ClientEnvironment>) {
        super();
        this.environment = {
            getCookie,
            now: Date.now,
            customHeaders: {},
            trackAPI: () => {},
            onServerVersionChanged: () => {},
            ...environment,
        };
    }

    /** Reports an operation to the analytics, before the request is sent. */
    track(event: string, properties?: EventProperties): this {
        this.environment.trackAPI(event, properties);
        return this;
    }

    now(): number {
        return this.environment.now();
    }

    /**
     * Converts a time of the device's clock to one that is not later than the server's clock, so that everything the
     * server does afterwards has a later timestamp. Get `time` from `now` before a request and call this after it,
     * because the first response shows the difference between the clocks.
     */
    getEarliestTime(time: number): number {
        return time - Math.max(this.clockOffsetMs, 0);
    }

    /** Converts a time of the device's clock to one that is not earlier than the server's clock. */
    getLatestTime(time: number): number {
        return time - this.clockOffsetMs + (this.responseMs ?? 0) + DATE_PRECISION_MS;
    }

    get<T>(shape: Shape<T>, path: EncodedPath, query: Query = {}) {
        return this.send(shape, 'get', this.getBaseRoute() + path + buildQueryString(query));
    }

    post<T>(shape: Shape<T>, path: EncodedPath, body?: unknown, query: Query = {}) {
        return this.send(shape, 'post', this.getBaseRoute() + path + buildQueryString(query), body);
    }

    put<T>(shape: Shape<T>, path: EncodedPath, body?: unknown) {
        return this.send(shape, 'put', this.getBaseRoute() + path, body);
    }

    delete<T>(shape: Shape<T>, path: EncodedPath) {
        return this.send(shape, 'delete', this.getBaseRoute() + path);
    }

    /** Sends a request and resolves to the response's data, checked by `shape`. */
    async send<T>(shape: Shape<T>, method: string, url: string, body?: unknown, options?: RequestOptions) {
        const content = body instanceof FormData ? body : JSON.stringify(body);
        const data = await this.doFetch<unknown>(url, {...options, method, body: content});
        try {
            return shape(data);
        } catch {
            throw new ServerRequestError(this.url, {...INVALID_RESPONSE, url});
        }
    }

    /** Sends a request and resolves to the parsed response, without checking its shape. */
    async doFetch<T>(url: string, options: RequestOptions): Promise<T> {
        return (await this.doFetchWithResponse<T>(url, options)).data;
    }

    async doFetchWithResponse<T>(url: string, options: RequestOptions): Promise<FetchResult<T>> {
        const begun = this.now();
        let response: HttpResponse | undefined;
        let data: unknown;
        try {
            response = await this.request(url, options);
            this.followHttpsRedirect(url, response.url);
            throwIfUnreachable(response);
            data = JSON.parse(response.text);
        } catch (details) {
            const isRefused = response && !response.ok && response.text.includes('SSL certificate');
            throw new ServerRequestError(this.url, {
                ...(isRefused ? NO_CERTIFICATE : INVALID_RESPONSE),
                url,
                responseStatus: response?.status,
                details,
            });
        }

        if (this.isOwnServer(response.url)) {
            this.readSessionHeaders(response.headers, response.sentAt ?? begun);
        }
        if (response.ok) {
            return {response, headers: response.headers, data: data as T};
        }
        const {message, id, status_code} = Object(data) as {message?: unknown; id?: string; status_code?: number};
        throw new ServerRequestError(this.url, {
            message: typeof message === 'string' ? message : '',
            url,
            server_error_id: id,
            status_code,
            responseStatus: response.status,
        });
    }

    /**
     * Reads the CSRF token, which write requests need besides the session cookie. Keeps the old token if there is no
     * cookie.
     */
    async setCSRFFromCookie(serverUrl: string): Promise<void> {
        const token = await this.getCSRFCookie(serverUrl);
        if (token) {
            this.setCSRF(token);
        }
    }

    getCSRFCookie(serverUrl: string): Promise<string | undefined> {
        return this.environment.getCookie(serverUrl, CSRF_COOKIE).catch(() => undefined);
    }

    private request(url: string, options: RequestOptions) {
        const {fetch, customHeaders} = this.environment;
        const {headers, ...rest} = this.getOptions(options);
        for (const [name, value] of Object.entries(customHeaders)) {
            headers.set(name, value);
        }
        return request(url, {...rest, headers, fetch});
    }

    /** Switches the server URL to "https" after a redirect from "http" on the same host. */
    private followHttpsRedirect(requestUrl: string, responseUrl: string) {
        const from = new URL(requestUrl);
        const to = new URL(responseUrl);
        if (
            from.protocol === 'http:' &&
            to.protocol === 'https:' &&
            from.host === to.host &&
            from.origin === this.url
        ) {
            this.setUrl(to.origin);
        }
    }

    /**
     * Whether a response is from the client's server. After a redirect to another host, its session headers are
     * ignored.
     */
    private isOwnServer(responseUrl: string): boolean {
        return URL.canParse(this.url) && new URL(this.url).host === new URL(responseUrl).host;
    }

    /** Compares the clocks. The fastest response so far gives the best result, until somebody sets one of the clocks. */
    private readServerTime(serverTime: number, begun: number) {
        const {clockOffsetMs, responseMs = Number.POSITIVE_INFINITY} = this;
        const now = this.now();
        const offset = now - serverTime;
        const isClockSet =
            offset < clockOffsetMs - responseMs - DATE_PRECISION_MS ||
            begun - serverTime - DATE_PRECISION_MS > clockOffsetMs;
        if (now - begun <= responseMs || isClockSet) {
            this.clockOffsetMs = offset;
            this.responseMs = now - begun;
        }
    }

    private readSessionHeaders(headers: Headers, begun: number) {
        this.clusterId = headers.get(HEADER_X_CLUSTER_ID) || this.clusterId;
        this.token = headers.get(HEADER_TOKEN) || this.token;
        const serverTime = Date.parse(headers.get('Date') ?? '');
        if (serverTime) {
            this.readServerTime(serverTime, begun);
        }

        const version = semverFromServerVersion(headers.get(HEADER_X_VERSION_ID));
        if (version && version !== this.serverVersion && !headers.has('Cache-Control')) {
            this.serverVersion = version;
            this.environment.onServerVersionChanged(version);
        }
    }
}
