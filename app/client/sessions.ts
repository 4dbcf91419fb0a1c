import type {ClientCore} from './core';
import {path} from './path';
import {noData, sessionShape, userShape} from './response_shapes';
import {list, record} from './shape';

interface LoginOptions {
    mfaToken?: string;
    /** The push token of this device. */
    deviceId?: string;
    ldapOnly?: boolean;
    signal?: AbortSignal;
}

/** Operations for login and logout, a user's sessions, and the reset of a password. `createUser` creates an account. */
export const SessionsMixin = (api: ClientCore) => ({
    /** The client takes the session's token from the response headers. */
    login: (
        login_id: string,
        password: string,
        {mfaToken = '', deviceId = '', ldapOnly = false, signal}: LoginOptions = {},
    ) => {
        api.track('api_users_login');
        if (ldapOnly) {
            api.track('api_users_login_ldap');
        }
        const body = {
            device_id: deviceId,
            login_id,
            password,
            token: mfaToken,
            ldap_only: ldapOnly ? 'true' : undefined,
        };
        const headers = {'Cache-Control': 'no-store'};
        return api.send(userShape, 'post', `${api.getBaseRoute()}/users/login`, body, {headers, signal});
    },
    loginById: (id: string, password: string, token = '', device_id = '') =>
        api.track('api_users_login').post(userShape, path`/users/login`, {device_id, id, password, token}),
    logout: async () => {
        api.track('api_users_logout');
        const {token} = api;
        const {response} = await api.doFetchWithResponse(`${api.getBaseRoute()}/users/logout`, {method: 'post'});
        // Another login may have replaced the token during the request. Keep the new one.
        if (api.token === token) {
            api.token = '';
            api.serverVersion = '';
        }
        return response;
    },
    checkUserMfa: (login_id: string) => api.post(record<{mfa_required: boolean}>(), path`/users/mfa`, {login_id}),
    /** Stores the device's push token with the session, which then gets push notifications. */
    attachDevice: (device_id: string) => api.put(noData, path`/users/sessions/device`, {device_id}),
    getSessions: (userId: string) => api.get(list(sessionShape), path`/users/${userId}/sessions`),
    sendPasswordResetEmail: (email: string) =>
        api.track('api_users_send_password_reset').post(noData, path`/users/password/reset/send`, {email}),
});
