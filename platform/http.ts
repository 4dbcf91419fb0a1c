import {waitForFrame} from './frames';
import {getCachedConfig, type ManagedConfig} from './managed_config';
import {waitUntilOnline} from './network';

export type Fetch = (url: string, init: RequestInit) => Promise<Response>;

export interface HttpRequest extends Omit<RequestInit, 'signal'> {
    signal?: AbortSignal;
    /** The time in milliseconds without any data from the server, after which the request fails. */
    timeout?: number;
    /** Replaces the browser's `fetch`, for tests. */
    fetch?: Fetch;
}

/** A completely received answer. */
export interface HttpResponse {
    ok: boolean;
    status: number;
    headers: Headers;
    /** The URL of the answer, after redirects. */
    url: string;
    text: string;
    /** When the request was sent. Only set if that was before the call of `request`. */
    sentAt?: number;
}

const parsePositive = (text: string | undefined, fallback: number) => {
    const number = Number.parseInt(text ?? '', 10);
    return number > 0 ? number : fallback;
};

/** Returns the time limits of requests in milliseconds, which the managed configuration can change. */
export const requestLimits = ({timeout, useVPN, timeoutVPN}: ManagedConfig) => ({
    timeoutMs: parsePositive(timeout, 10_000),
    /** The time to wait for a network before a request is sent, because a VPN may still be connecting. */
    maxOfflineMs: useVPN === 'true' ? parsePositive(timeoutVPN, 30) * 1000 : 0,
});

const EARLY_ANSWER_LIFETIME_MS = 10_000;

/** The answers to early requests by their URL without query. */
const earlyAnswers = new Map<string, Promise<HttpResponse>>();

const withoutQuery = (url: string) => url.split('?', 1)[0] ?? '';

/**
 * Sends a request before its answer is needed. The first `request` to the same URL within ten seconds gets that answer,
 * even with another query. If the early request has failed by then, `request` sends its own.
 */
export function requestEarly(url: string, options: HttpRequest): void {
    const sentAt = Date.now();
    const answer = send(url, options).then(response => ({...response, sentAt}));
    const forget = () => earlyAnswers.delete(withoutQuery(url));
    earlyAnswers.set(withoutQuery(url), answer);
    answer.then(({ok}) => ok || forget(), forget);
    setTimeout(forget, EARLY_ANSWER_LIFETIME_MS);
}

/**
 * Sends a request, or takes the answer of an early one. Throws if the server can't be reached or stops sending data,
 * but not if it answers with an error.
 */
export async function request(url: string, options?: HttpRequest): Promise<HttpResponse> {
    const answer = earlyAnswers.get(withoutQuery(url));
    earlyAnswers.delete(withoutQuery(url));
    if (answer) {
        return answer;
    }
    // Sending a request takes a slow phone half a frame.
    await waitForFrame();
    return send(url, options);
}

interface Exchange extends HttpRequest {
    /** Called with the number of received bytes for each part of the answer. */
    onReceived?: (bytes: number) => void;
}

/** Sends a request and reads the answer. Throws if the server can't be reached, or stops sending data. */
async function exchange<T>(
    url: string,
    {timeout, fetch = globalThis.fetch, signal, onReceived, ...init}: Exchange,
    read: (response: Response, body: Response) => Promise<T>,
): Promise<T> {
    const limits = requestLimits(getCachedConfig());
    await waitUntilOnline(limits.maxOfflineMs);

    const controller = new AbortController();
    const stop = signal ? AbortSignal.any([controller.signal, signal]) : controller.signal;
    const abortOnTimeout = () => controller.abort(new DOMException('The server has fallen silent.', 'TimeoutError'));
    let timer: ReturnType<typeof setTimeout> | undefined;
    const restartTimer = () => {
        clearTimeout(timer);
        timer = setTimeout(abortOnTimeout, timeout ?? limits.timeoutMs);
    };

    restartTimer();
    try {
        // The user's data must not stay in the browser's cache.
        const response = await fetch(url, {cache: 'no-store', ...init, signal: stop});
        let received = 0;
        const monitor = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
            start: restartTimer,
            transform(chunk, rest) {
                restartTimer();
                received += chunk.byteLength;
                onReceived?.(received);
                rest.enqueue(chunk);
            },
        });
        return await read(response, new Response(response.body?.pipeThrough(monitor)));
    } catch (error) {
        // Chromium reports a network error if the request is aborted while the answer is read.
        stop.throwIfAborted();
        throw error;
    } finally {
        clearTimeout(timer);
    }
}

const send = (url: string, options: HttpRequest = {}): Promise<HttpResponse> =>
    exchange(url, options, async ({ok, status, headers, url: answered}, body) => ({
        ok,
        status,
        headers,
        url: answered || url,
        text: await body.text(),
    }));

export interface Download {
    content: Blob;
    headers: Headers;
}

/** Downloads a file. Throws if the server can't be reached, stops sending data or answers with an error. */
export const download = (url: string, options: Exchange): Promise<Download> =>
    exchange(url, options, async ({ok, status, headers}, body) => {
        if (!ok) {
            throw new Error(`The file was refused with status ${status}.`);
        }
        return {content: await body.blob(), headers};
    });
