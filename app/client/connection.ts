import {TOKEN_IN_COOKIE} from '@platform/credentials';
import {HEADER_AUTH, HEADER_BEARER, HEADER_REQUESTED_WITH, HEADER_USER_AGENT, HEADER_X_CSRF_TOKEN} from './constants';

export interface RequestOptions {
    method?: string;
    body?: string | FormData;
    headers?: HeadersInit;
    credentials?: RequestCredentials;
}

/** What a client knows of its server and its user, and what every request says of them. */
export class Connection {
    /** Without a slash at its end. */
    url = '';
    readonly urlVersion = '/api/v4';
    token = '';
    csrf = '';
    /** As the server's answers announced it last: three numbers. */
    serverVersion = '';
    clusterId = '';
    /** By how many milliseconds the device's clock seems to be ahead of the server's. */
    clockLead = 0;
    readonly defaultHeaders: Record<string, string> = {};
    includeCookies = true;
    userAgent?: string;
    /** Whether the server wants to be told of the app's errors. */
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

    /** What the server has to be told; nothing when the browser tells it by itself. */
    getToldToken() {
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

    /** Completes an address that the server gave relative to itself. */
    getAbsoluteUrl<T extends string | undefined>(address: T): T | string {
        return address?.startsWith('/') ? this.url + address : address;
    }

    getOptions(options: RequestOptions): RequestOptions & {headers: Headers} {
        const headers = new Headers({[HEADER_REQUESTED_WITH]: 'XMLHttpRequest', ...this.defaultHeaders});
        const token = this.getToldToken();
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
