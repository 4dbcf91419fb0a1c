import {TOKEN_IN_COOKIE} from '@platform/credentials';
import {HEADER_AUTH, HEADER_BEARER, HEADER_REQUESTED_WITH, HEADER_USER_AGENT, HEADER_X_CSRF_TOKEN} from './constants';

export interface RequestOptions {
    method?: string;
    body?: string | FormData;
    headers?: HeadersInit;
    credentials?: RequestCredentials;
    signal?: AbortSignal;
}

/** The state of a client: server URL, session tokens and headers. Builds the headers of every request. */
export class ClientState {
    /** The server URL without a trailing slash. */
    url = '';
    readonly urlVersion = '/api/v4';
    /** The session's token, `TOKEN_IN_COOKIE` if only the browser knows it, or empty without a session. */
    token = '';
    csrf = '';
    /** The server version from the latest response, such as "6.3.1". */
    serverVersion = '';
    clusterId = '';
    /**
     * How far the device's clock is ahead of the server's, in milliseconds. Negative if it is behind. Too high by up to
     * `responseMs`, because the device's time was read when the response arrived, and not when the server sent it.
     */
    clockOffsetMs = 0;
    /** How long the response with the server's time took. Undefined before the first one. */
    responseMs?: number;
    readonly defaultHeaders: Record<string, string> = {};
    includeCookies = true;
    userAgent?: string;
    /** Whether the server accepts error reports from the app. */
    enableLogging = false;
    diagnosticId = '';

    getUrl() {
        return this.url;
    }

    getUrlVersion() {
        return this.urlVersion;
    }

    getToken() {
        return this.token;
    }

    /** Returns the token for the "Authorization" header. Empty if the browser sends the token as a cookie. */
    getAuthorizationToken() {
        return this.token === TOKEN_IN_COOKIE ? '' : this.token;
    }

    getServerVersion() {
        return this.serverVersion;
    }

    setUrl(url: string) {
        this.url = url.replace(/\/+$/, '');
    }

    setToken(token: string) {
        this.token = token;
    }

    setCSRF(token: string) {
        this.csrf = token;
    }

    setUserAgent(agent: string) {
        this.userAgent = agent;
    }

    setIncludeCookies(include: boolean) {
        this.includeCookies = include;
    }

    setEnableLogging(enable: boolean) {
        this.enableLogging = enable;
    }

    setDiagnosticId(id: string) {
        this.diagnosticId = id;
    }

    setAcceptLanguage(locale: string) {
        this.defaultHeaders['Accept-Language'] = locale;
    }

    getBaseRoute() {
        return this.url + this.urlVersion;
    }

    /** Completes a URL that is relative to the server. */
    getAbsoluteUrl<T extends string | undefined>(address: T): T | string {
        return address?.startsWith('/') ? this.url + address : address;
    }

    /** Adds the headers and credentials to the options of a request. */
    getOptions(options: RequestOptions): RequestOptions & {headers: Headers} {
        const headers = new Headers({[HEADER_REQUESTED_WITH]: 'XMLHttpRequest', ...this.defaultHeaders});
        const token = this.getAuthorizationToken();
        if (token) {
            headers.set(HEADER_AUTH, `${HEADER_BEARER} ${token}`);
        }
        if (this.csrf && options.method && options.method.toLowerCase() !== 'get') {
            headers.set(HEADER_X_CSRF_TOKEN, this.csrf);
        }
        if (this.userAgent) {
            headers.set(HEADER_USER_AGENT, this.userAgent);
        }
        new Headers(options.headers).forEach((value, name) => {
            headers.set(name, value);
        });
        return {...options, ...(this.includeCookies && {credentials: 'include'}), headers};
    }
}
