import {untilFrameIsOut} from './frames';
import {getCachedConfig, type ManagedConfig} from './managed_config';
import {untilOnline} from './network';

export type Fetch = (url: string, init: RequestInit) => Promise<Response>;

export interface HttpRequest extends Omit<RequestInit, 'signal'> {
    /** Milliseconds that the other side may stay silent, when not as long as for every request. */
    timeout?: number;
    fetch?: Fetch;
}

/** An answer that was read to its end. */
export interface HttpResponse {
    ok: boolean;
    status: number;
    headers: Headers;
    /** Where the answer came from, after any redirects. */
    url: string;
    text: string;
}

const positive = (text: string | undefined, fallback: number) => {
    const number = Number.parseInt(text ?? '', 10);
    return number > 0 ? number : fallback;
};

/** How patient requests are on a device managed in this way, in milliseconds. */
export const requestLimits = ({timeout, useVPN, timeoutVPN}: ManagedConfig) => ({
    silence: positive(timeout, 10_000),
    /** A private network may still be connecting: requests wait for it and do not fail at once. */
    offline: useVPN === 'true' ? positive(timeoutVPN, 30) * 1000 : 0,
});

const EARLY_MILLISECONDS = 10_000;

/** Answers to requests that were sent before anyone needed them. */
const early = new Map<string, Promise<HttpResponse>>();

const addressOf = (url: string) => url.split('?', 1)[0] ?? '';

/**
 * Sends a request whose answer serves the next one to the same address, whatever its query says. A failure is not kept:
 * by the time that somebody asks, the server may be back.
 */
export function requestEarly(url: string, options: HttpRequest): void {
    const answer = send(url, options);
    const forget = () => early.delete(addressOf(url));
    early.set(addressOf(url), answer);
    answer.then(({ok}) => ok || forget(), forget);
    setTimeout(forget, EARLY_MILLISECONDS);
}

/** Sends a request. Fails when the server is out of reach, falls silent or breaks off. */
export async function request(url: string, options?: HttpRequest): Promise<HttpResponse> {
    const answer = early.get(addressOf(url));
    early.delete(addressOf(url));
    if (answer) {
        return answer;
    }
    // To send one keeps a slow phone busy for half a frame.
    await untilFrameIsOut();
    return send(url, options);
}

interface Exchange extends HttpRequest {
    signal?: AbortSignal;
    /** Told of every part of the answer, with the bytes that have come so far. */
    onReceived?: (bytes: number) => void;
}

/** Has an answer read to its end. Fails when the server is out of reach, falls silent or breaks off. */
async function exchange<T>(
    url: string,
    {timeout, fetch = globalThis.fetch, signal, onReceived, ...init}: Exchange,
    read: (response: Response, body: Response) => Promise<T>,
): Promise<T> {
    const limits = requestLimits(getCachedConfig());
    await untilOnline(limits.offline);

    const abort = new AbortController();
    const giveUp = () => abort.abort(new DOMException('The server has fallen silent.', 'TimeoutError'));
    let timer: ReturnType<typeof setTimeout> | undefined;
    const heard = () => {
        clearTimeout(timer);
        timer = setTimeout(giveUp, timeout ?? limits.silence);
    };

    heard();
    try {
        const stop = signal ? AbortSignal.any([abort.signal, signal]) : abort.signal;
        // Nothing of a user may stay in the browser's cache.
        const response = await fetch(url, {cache: 'no-store', ...init, signal: stop});
        let received = 0;
        const listen = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
            start: heard,
            transform(chunk, rest) {
                heard();
                received += chunk.byteLength;
                onReceived?.(received);
                rest.enqueue(chunk);
            },
        });
        return await read(response, new Response(response.body?.pipeThrough(listen)));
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

/** Fetches a file. What a server says instead of it, such as a page about an error, is a failure. */
export const download = (url: string, options: Exchange): Promise<Blob> =>
    exchange(url, options, async ({ok, status}, body) => {
        if (!ok) {
            throw new Error(`The file was refused with status ${status}.`);
        }
        return body.blob();
    });
