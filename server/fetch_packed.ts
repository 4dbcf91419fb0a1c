import {Readable} from 'node:stream';
import type {ReadableStream as NodeStream} from 'node:stream/web';
import {Agent, request as sendRequest} from 'undici';

const dispatcher = new Agent();

/** The codes of errors after which the server may have closed an idle connection, and never seen the request. */
const BROKEN_CONNECTION = ['ECONNRESET', 'EPIPE', 'UND_ERR_SOCKET'];

/** The statuses with which a `Response` can't have a body. */
const EMPTY_STATUSES = [204, 205, 304];

/**
 * Works like `fetch`, with two differences. A compressed body stays as it is: decompressing and compressing it again
 * made an answer of 20 kB take 2.1 ms of processor time, and not 0.6. And a GET is repeated if its connection breaks
 * off, as it does when the server restarts. Other requests may have been carried out.
 */
export async function fetchPacked({method, url, headers, body, signal}: Request): Promise<Response> {
    const send = () =>
        sendRequest(url, {method, headers, body: body && Readable.fromWeb(body as NodeStream), signal, dispatcher});
    const answer = await send().catch(error => {
        if (method === 'GET' && BROKEN_CONNECTION.includes(error?.code)) {
            return send();
        }
        throw error;
    });
    const isEmpty = EMPTY_STATUSES.includes(answer.statusCode);
    return new Response(isEmpty ? null : (Readable.toWeb(answer.body) as ReadableStream), {
        status: answer.statusCode,
        headers: Object.entries(answer.headers).flatMap(([name, values = []]) =>
            [values].flat().map((value): [string, string] => [name, value]),
        ),
    });
}
