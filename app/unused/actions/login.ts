import {type AsyncAction, bindClientFunc, reportFailure, requestData} from '@/actions/server_call';
import type {LoginPayload} from '@/actions/session/load_me';
import {openSession, signIn} from '@/actions/session/login';
import type {UserRecord} from '@/model/users/types';

/** Whether the account needs a multi-factor token besides the password. */
export const checkMfa =
    (loginId: string): AsyncAction<boolean> =>
    async dispatch => {
        const {data, error} = await dispatch(
            bindClientFunc({
                clientFunc: client => client.checkUserMfa(loginId),
                onRequest: 'CHECK_MFA_REQUEST',
                onSuccess: 'CHECK_MFA_SUCCESS',
                onFailure: 'CHECK_MFA_FAILURE',
                signsOut: false,
            }),
        );
        return data ? {data: data.mfa_required} : {error};
    };

/** Records the login in `requests.users.login`, and its failure in the error log. */
const trackLogin =
    (action: AsyncAction<LoginPayload>): AsyncAction<LoginPayload> =>
    async dispatch => {
        dispatch(requestData('LOGIN_REQUEST'));
        const result = await dispatch(action);
        if (result.error) {
            return dispatch(reportFailure(result.error, {onFailure: 'LOGIN_FAILURE', signsOut: false}));
        }
        dispatch(requestData('LOGIN_SUCCESS'));
        return result;
    };

/** Like `login`, for a user whose id is known. Also stores whether the login is running or has failed. */
export const loginById = (userId: string, password: string, mfaToken?: string) =>
    trackLogin(signIn((client, deviceId) => client.loginById(userId, password, mfaToken, deviceId)));

/**
 * Loads the data of a user whose login request has succeeded, and stores the session. Like `loginById`, also stores
 * whether this is running or has failed.
 */
export const completeLegacyLogin = (user: UserRecord) => trackLogin(openSession(user));
