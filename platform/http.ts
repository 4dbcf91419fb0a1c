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

/** Sends a request. Fails when the server is out of reach, falls silent or breaks off. */
export async function request(
    url: string,
    {timeout, fetch = globalThis.fetch, ...init}: HttpRequest = {},
): Promise<HttpResponse> {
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
        const response = await fetch(url, {...init, signal: abort.signal});
        const listen = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
            start: heard,
            transform(chunk, rest) {
                heard();
                rest.enqueue(chunk);
            },
        });
        const text = await new Response(response.body?.pipeThrough(listen)).text();
        return {ok: response.ok, status: response.status, headers: response.headers, url: response.url || url, text};
    } finally {
        clearTimeout(timer);
    }
}
