/*
 * Talks to the server about the server itself: whether it answers, how it is configured, how long
 * it keeps messages and where its short links lead. The written-out requests take the client from
 * the store's services and turn a thrown error into `{error}`, so callers check the result instead
 * of catching. Loading the configuration also changes the client, and `setUrl` changes `Client4`
 * without touching the store. The small setters only dispatch.
 */
import {type AsyncAction, bindClientFunc, forceLogoutIfNecessary, reportFailure} from '@/actions/frame';
import {Client4} from '@/client/client4';
import type {Acknowledgement} from '@/client/core';
import type {ClientConfig, DataRetentionPolicies} from '@/model/server';
import {ServerRequestError} from '@/model/server_error';
import {getCurrentUserId} from '@/store/selectors/current';
import {FormattedError} from '@/utils/errors';
import {isMinimumServerVersion} from '@/utils/version';

const pingFailure = () =>
    new FormattedError(
        'mobile.server_ping_failed',
        'Cannot connect to the server. Please check your server URL and internet connection.',
    );

/** Whether a server answers at the client's address. One that refuses says itself what is wrong. */
export const getPing =
    (): AsyncAction<Acknowledgement> =>
    async (_dispatch, _getState, {client}) => {
        try {
            const data = await client.ping();
            // A response alone is not enough: any status other than `OK` is a failed ping as well.
            return data.status === 'OK' ? {data} : {error: pingFailure()};
        } catch (error) {
            // Only a 401 keeps the server's own error. A 503 or a lost connection becomes the
            // general message.
            const isRefused = error instanceof ServerRequestError && error.status_code === 401;
            return {error: isRefused ? error : pingFailure()};
        }
    };

export const resetPing = (): AsyncAction => async dispatch => {
    dispatch({type: 'PING_RESET'});
    return {data: true};
};

export const getClientConfig =
    (): AsyncAction<ClientConfig> =>
    async (dispatch, _getState, {client}) => {
        try {
            const data = await client.getClientConfigOld();
            // The flag is a string, and 'false' would be truthy, hence the comparison. The client
            // is set up before the dispatch, so code that reacts to the new configuration finds
            // logging and the diagnostic id in place.
            client.setEnableLogging(data.EnableDeveloper === 'true');
            client.setDiagnosticId(data.DiagnosticId ?? '');
            dispatch({type: 'CLIENT_CONFIG_RECEIVED', data});
            return {data};
        } catch (error) {
            dispatch(forceLogoutIfNecessary(error));
            return {error};
        }
    };

interface Page<T> {
    policies: T[];
    /**
     * Counts the policies of all pages together, not those of this page.
     */
    total_count: number;
}

/**
 * Requests pages one after another from page 0, because each response decides whether another is
 * needed. With 5 policies in pages of 2, it loads pages 0, 1 and 2 and stops at 5 of 5. If one
 * page fails, the whole call rejects and the pages already loaded are dropped.
 */
async function fetchAll<T>(fetchPage: (page: number) => Promise<Page<T>>): Promise<T[]> {
    const all: T[] = [];
    for (let page = 0; ; page++) {
        const {policies, total_count} = await fetchPage(page);
        all.push(...policies);
        // A server that miscounts must not keep us asking.
        if (all.length >= total_count || !policies.length) {
            return all;
        }
    }
}

/** How long the server lets messages be kept, in general and where teams and channels differ. */
export const getDataRetentionPolicy =
    (): AsyncAction<Required<DataRetentionPolicies>> =>
    async (dispatch, getState, {client}) => {
        // Right after the first sign-in the app may be starting anew, and not have its user yet.
        const userId = getCurrentUserId(getState()) || 'me';
        try {
            const global = await client.getGlobalDataRetentionPolicy();
            // The client knows the version from the first answer on, the store only some time after signing in.
            const hasOwnPolicies = isMinimumServerVersion(client.getServerVersion(), 5, 37);
            // The dispatch waits for both lists, so a failure on a later page never stores half of
            // the policies. Servers before 5.37 aren't asked for exceptions and get empty lists.
            const data = {
                global,
                teams: hasOwnPolicies ? await fetchAll(page => client.getTeamDataRetentionPolicies(userId, page)) : [],
                channels: hasOwnPolicies
                    ? await fetchAll(page => client.getChannelDataRetentionPolicies(userId, page))
                    : [],
            };
            dispatch({type: 'RECEIVED_DATA_RETENTION_POLICY', data});
            return {data};
        } catch (error) {
            // Success and failure share one action type, so whatever handles it can't tell them
            // apart by `type` alone.
            return dispatch(reportFailure(error, {onFailure: 'RECEIVED_DATA_RETENTION_POLICY'}));
        }
    };

export const getSupportedTimezones = () =>
    bindClientFunc<string[]>({
        clientFunc: client => client.getTimezones(),
        onRequest: 'SUPPORTED_TIMEZONES_REQUEST',
        onSuccess: ['SUPPORTED_TIMEZONES_RECEIVED', 'SUPPORTED_TIMEZONES_SUCCESS'],
        onFailure: 'SUPPORTED_TIMEZONES_FAILURE',
    });

/** Finds out where a shortened link leads. A link that can't be resolved stands for itself. */
export const getRedirectLocation =
    (url: string): AsyncAction<{location: string} | undefined> =>
    async (dispatch, _getState, {client}) => {
        try {
            const data = await client.getRedirectLocation(url);
            if (data) {
                // `url` comes after the spread, so it is the link that was asked for even if the
                // response has a field of that name. An empty response stores nothing.
                dispatch({type: 'REDIRECT_LOCATION_SUCCESS', data: {...data, url}});
            }
            return {data};
        } catch (error) {
            dispatch(forceLogoutIfNecessary(error));
            // The action names the link, so that its handler knows which one failed.
            dispatch({type: 'REDIRECT_LOCATION_FAILURE', data: {url}, error});
            return {error};
        }
    };

/**
 * Nothing is awaited here or in the next two setters, so the store has changed before the promise
 * resolves. The promise gives them the same result shape as the requests.
 */
export const setAppState =
    (active: boolean): AsyncAction =>
    async dispatch => {
        dispatch({type: 'RECEIVED_APP_STATE', data: active});
        return {data: true};
    };

export const setDeviceToken =
    (token: string): AsyncAction =>
    async dispatch => {
        dispatch({type: 'RECEIVED_APP_DEVICE_TOKEN', data: token});
        return {data: true};
    };

export const setServerVersion =
    (version: string): AsyncAction =>
    async dispatch => {
        dispatch({type: 'RECEIVED_SERVER_VERSION', data: version});
        return {data: true};
    };

/**
 * Sends nothing until the returned action is dispatched.
 */
export const logClientError = (message: string, level = 'ERROR') =>
    bindClientFunc<Acknowledgement>({
        clientFunc: client => client.logClientError(message, level),
        onRequest: 'LOG_CLIENT_ERROR_REQUEST',
        onSuccess: 'LOG_CLIENT_ERROR_SUCCESS',
        onFailure: 'LOG_CLIENT_ERROR_FAILURE',
    });

/**
 * Takes effect at once and needs no dispatch. Code that watches the store isn't told of the new
 * URL.
 */
export function setUrl(url: string): true {
    Client4.setUrl(url);
    return true;
}
