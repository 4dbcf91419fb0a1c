import {getCookie} from '@platform/cookies';
import {type Fetch, type HttpResponse, request} from '@platform/http';
import {ServerRequestError} from '@/model/server_error';
import {semverFromServerVersion} from '../utils/version';
import {Connection, type RequestOptions} from './connection';
import {HEADER_TOKEN, HEADER_X_CLUSTER_ID, HEADER_X_VERSION_ID} from './constants';
import type {Path} from './path';
import {buildQueryString, type Query} from './query';
import type {Shape} from './shape';

type Properties = Record<string, unknown>;

/** What a client uses from outside. Tests replace parts of it. */
export interface ClientEnvironment {
    /** The platform's own when it is left out. */
    fetch?: Fetch;
    getCookie: (url: string, name: string) => Promise<string | undefined>;
    now: () => number;
    /** Headers that the build lays over those of every request. */
    customHeaders: Record<string, string>;
    trackAPI: (event: string, properties?: Properties) => void;
    onServerVersionChanged: (version: string) => void;
}

export interface FetchResult<T> {
    response: HttpResponse;
    headers: Headers;
    data: T;
}

const CSRF_COOKIE = 'HVCSRF';

const INVALID_RESPONSE = {
    message: 'Received invalid response from the server.',
    intl: {id: 'mobile.request.invalid_response', defaultMessage: 'Received invalid response from the server.'},
};

const NO_CERTIFICATE = {
    message: 'You need to use a valid client certificate in order to connect to Corvantis',
    status_code: 401,
};

/** What the operations of every resource are made of. */
export class ClientCore extends Connection {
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

    /** Counts the use of an operation, before it is known to succeed. */
    track(event: string, properties?: Properties): this {
        this.environment.trackAPI(event, properties);
        return this;
    }

    now(): number {
        return this.environment.now();
    }

    /**
     * A time by the device's clock or the server's, whichever is behind: what has happened since bears a later one. How
     * far they are apart is known from the first answer on, so `now` goes before a request and this behind it.
     */
    getEarliestTime(time: number): number {
        return time - Math.max(this.clockLead, 0);
    }

    get<T>(shape: Shape<T>, path: Path, query: Query = {}) {
        return this.send(shape, 'get', this.getBaseRoute() + path + buildQueryString(query));
    }

    post<T>(shape: Shape<T>, path: Path, body?: unknown, query: Query = {}) {
        return this.send(shape, 'post', this.getBaseRoute() + path + buildQueryString(query), body);
    }

    put<T>(shape: Shape<T>, path: Path, body?: unknown) {
        return this.send(shape, 'put', this.getBaseRoute() + path, body);
    }

    delete<T>(shape: Shape<T>, path: Path) {
        return this.send(shape, 'delete', this.getBaseRoute() + path);
    }

    /** Whoever gets the answer can rely on its shape. */
    async send<T>(shape: Shape<T>, method: string, url: string, body?: unknown, headers?: Record<string, string>) {
        const content = body instanceof FormData ? body : JSON.stringify(body);
        const answer = await this.doFetch<unknown>(url, {method, headers, body: content});
        try {
            return shape(answer);
        } catch {
            throw new ServerRequestError(this.url, {...INVALID_RESPONSE, url});
        }
    }

    async doFetch<T>(url: string, options: RequestOptions): Promise<T> {
        return (await this.doFetchWithResponse<T>(url, options)).data;
    }

    async doFetchWithResponse<T>(url: string, options: RequestOptions): Promise<FetchResult<T>> {
        let response: HttpResponse | undefined;
        let data: unknown;
        try {
            response = await this.request(url, options);
            this.followScheme(url, response.url);
            data = JSON.parse(response.text);
        } catch (details) {
            const isRefused = response && !response.ok && response.text.includes('SSL certificate');
            throw new ServerRequestError(this.url, {...(isRefused ? NO_CERTIFICATE : INVALID_RESPONSE), url, details});
        }

        if (this.isServer(response.url)) {
            this.takeOver(response.headers);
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
        });
    }

    /** Takes the token that writes need beside the session's cookie. Without it, what stood before stays. */
    async setCSRFFromCookie(serverUrl: string): Promise<void> {
        const token = await this.environment.getCookie(serverUrl, CSRF_COOKIE).catch(() => undefined);
        if (token) {
            this.setCSRF(token);
        }
    }

    private request(url: string, options: RequestOptions) {
        const {fetch, customHeaders} = this.environment;
        const {headers, ...rest} = this.getOptions(options);
        for (const [name, value] of Object.entries(customHeaders)) {
            headers.set(name, value);
        }
        return request(url, {...rest, headers, fetch});
    }

    /** A server that redirects to "https" on the same host is spoken to in that way from then on. */
    private followScheme(requested: string, answered: string) {
        const from = new URL(requested);
        const to = new URL(answered);
        if (
            from.protocol === 'http:' &&
            to.protocol === 'https:' &&
            from.host === to.host &&
            from.origin === this.url
        ) {
            this.setUrl(to.origin);
        }
    }

    /** Another host, reached by a redirect, has no say in the session. */
    private isServer(answered: string): boolean {
        return URL.canParse(this.url) && new URL(this.url).host === new URL(answered).host;
    }

    private takeOver(headers: Headers) {
        this.clusterId = headers.get(HEADER_X_CLUSTER_ID) || this.clusterId;
        this.token = headers.get(HEADER_TOKEN) || this.token;
        const answeredAt = Date.parse(headers.get('Date') ?? '');
        this.clockLead = answeredAt ? this.environment.now() - answeredAt : this.clockLead;

        const version = semverFromServerVersion(headers.get(HEADER_X_VERSION_ID));
        if (version && version !== this.serverVersion && !headers.has('Cache-Control')) {
            this.serverVersion = version;
            this.environment.onServerVersionChanged(version);
        }
    }
}
