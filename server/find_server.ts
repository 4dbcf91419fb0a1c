import {PROXY_ERRORS} from '@/model/server_error';
import {parseJson} from '@/utils/json';
import {UserError} from './options';

const PING = '/api/v4/system/ping';
const TIMEOUT_MS = 5000;
/** The codes of errors for certificates that no known authority has issued. */
const UNKNOWN_ISSUER = /SELF_SIGNED_CERT|^UNABLE_TO_(GET_ISSUER|VERIFY_LEAF)/;

/** The error while nothing answers at an address, where a chat server may still start. */
export class UnreachableError extends UserError {}

/**
 * Checks that a chat server answers at the address, which has to begin with "http", and returns its URL after redirects.
 * Throws an `UnreachableError` if nothing answers, and another `UserError` if something else does.
 */
export async function findServer(address: string): Promise<string> {
    const base = address.replace(/\/+$/, '');
    const throwUnreachable = (error: Error): never => {
        const cause: NodeJS.ErrnoException = error.cause instanceof Error ? error.cause : error;
        const reason = /^ERR_SSL_/.test(String(cause.code))
            ? 'it does not answer over https'
            : cause.message || 'no answer';
        const advice = UNKNOWN_ISSUER.test(String(cause.code))
            ? ". If you trust it, set NODE_EXTRA_CA_CERTS to a file with its issuer's certificate"
            : '';
        throw new UnreachableError(`Cannot reach ${base}: ${reason}${advice}`);
    };
    const answer = await fetch(base + PING, {signal: AbortSignal.timeout(TIMEOUT_MS)}).catch(throwUnreachable);
    if (PROXY_ERRORS.includes(answer.status)) {
        throw new UnreachableError(`Cannot reach ${base}: its proxy answered "${answer.status} ${answer.statusText}"`);
    }
    const body = parseJson<{status?: string}>(await answer.text().catch(throwUnreachable));
    if (!answer.url.endsWith(PING) || !body?.status) {
        throw new UserError(`There is no chat server at ${base}: it answered "${answer.status} ${answer.statusText}"`);
    }
    return answer.url.slice(0, -PING.length);
}
