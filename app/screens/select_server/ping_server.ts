import {request} from '@platform/http';
import {loadConfig, setServerVersion} from '@/actions/server/load_config';
import {getPing} from '@/actions/server/ping';
import {handleServerUrlChanged} from '@/actions/server/server_url';
import type {AsyncAction} from '@/actions/server_call';
import type {ClientConfig} from '@/model/server';
import {mayDoWithoutHttps, sanitizeUrl} from './server_address';

/** The page itself has come from there, which leaves nothing to find out about how to reach it. */
const isOwnOrigin = (address: string) => sanitizeUrl(address, true) === globalThis.location?.origin;

/** Where a server sends those who call at its address; the address itself when it sends them nowhere. */
export async function getUrl(address: string, keepHttp = false): Promise<string> {
    const url = sanitizeUrl(address, keepHttp);
    const answer = isOwnOrigin(url) ? undefined : await request(url, {method: 'HEAD'}).catch(() => undefined);
    return answer ? sanitizeUrl(answer.url, keepHttp) : url;
}

const waysToReach = (address: string) => {
    if (isOwnOrigin(address)) {
        return [{keepHttp: true}];
    }
    return mayDoWithoutHttps(address) ? [{keepHttp: false}, {keepHttp: true}] : [{keepHttp: false}];
};

/**
 * Makes the chat server at an address the app's own, and asks what it offers. Once the attempt is not wanted any more
 * it changes nothing, whatever the server answers.
 */
export const pingServer =
    (address: string, isWanted: () => boolean): AsyncAction<ClientConfig> =>
    async (dispatch, _getState, {client}) => {
        let url = address;
        let failure: unknown;
        for (const {keepHttp} of waysToReach(address)) {
            url = await getUrl(keepHttp ? url.replace('https:', 'http:') : url, keepHttp);
            if (!isWanted()) {
                break;
            }
            client.setUrl(url);
            dispatch(handleServerUrlChanged(url));
            const {error} = await dispatch(getPing());
            if (!error && isWanted()) {
                dispatch(setServerVersion(client.getServerVersion()));
                return dispatch(loadConfig());
            }
            failure = error;
        }
        return {error: failure};
    };
