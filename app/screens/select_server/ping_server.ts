import {request} from '@platform/http';
import {loadConfig, setServerVersion} from '@/actions/server/load_config';
import {getPing} from '@/actions/server/ping';
import {handleServerUrlChanged} from '@/actions/server/server_url';
import type {AsyncAction} from '@/actions/server_call';
import type {ClientConfig} from '@/model/server';
import {allowsPlainHttp, sanitizeUrl} from './server_address';

/** The server of this page is reachable by definition, so its address needs no checks. */
const isOwnOrigin = (address: string) => sanitizeUrl(address, true) === globalThis.location?.origin;

/**
 * Returns the address to which a server redirects, or the given one if there is no redirect or no response. Replaces
 * http by https, unless `keepHttp` is set.
 */
export async function getUrl(address: string, keepHttp = false): Promise<string> {
    const url = sanitizeUrl(address, keepHttp);
    const response = isOwnOrigin(url) ? undefined : await request(url, {method: 'HEAD'}).catch(() => undefined);
    return response ? sanitizeUrl(response.url, keepHttp) : url;
}

const keepScheme = (address: string) => getUrl(address, true);
const switchToHttp = (address: string) => getUrl(address.replace('https:', 'http:'), true);

/** Returns the functions that find the URL of an address, in the order in which they are tried. */
const getAttempts = (address: string): Array<(address: string) => Promise<string>> => {
    if (isOwnOrigin(address)) {
        return [keepScheme];
    }
    return allowsPlainHttp(address) ? [getUrl, switchToHttp] : [getUrl];
};

/**
 * Connects the app to a chat server and loads its configuration. Tries plain http after https, unless the address
 * excludes that. The app keeps the new address even if no server responds there, and forgets the token of an earlier
 * login. Stops without further changes once `isLatest` returns false.
 */
export const pingServer =
    (address: string, isLatest: () => boolean): AsyncAction<ClientConfig> =>
    async (dispatch, _getState, {client}) => {
        let url = address;
        let failure: unknown;
        for (const findUrl of getAttempts(address)) {
            url = await findUrl(url);
            if (!isLatest()) {
                break;
            }
            // A login that has failed halfway may have left its token, which no other server must get.
            client.setToken('');
            client.setUrl(url);
            dispatch(handleServerUrlChanged(url));
            const {error} = await dispatch(getPing());
            if (!error && isLatest()) {
                dispatch(setServerVersion(client.getServerVersion()));
                return dispatch(loadConfig());
            }
            failure = error;
        }
        return {error: failure};
    };
