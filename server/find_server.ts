import {UserError} from './options';

const PING = '/api/v4/system/ping';
const PATIENCE = 5000;

/** The address at which the chat server answers in the end: requests must not start with a redirect each time. */
export async function findServer(address: string): Promise<string> {
    const base = address.replace(/\/+$/, '');
    const answer = await fetch(base + PING, {signal: AbortSignal.timeout(PATIENCE)}).catch((error: Error) => {
        const cause = error.cause instanceof Error ? error.cause : error;
        throw new UserError(`Cannot reach ${base}: ${cause.message || 'no answer'}`);
    });
    const told = await answer.json().catch(() => undefined);
    if (!answer.url.endsWith(PING) || !told?.status) {
        throw new UserError(`There is no chat server at ${base}: it answered "${answer.status} ${answer.statusText}".`);
    }
    return answer.url.slice(0, -PING.length);
}
