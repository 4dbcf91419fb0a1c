import {type AsyncAction, bindClientFunc, reportFailure, requestFailure, serverCall} from '@/actions/frame';
import {getClientConfig, setServerVersion} from '@/actions/server/general';
import {getMyTeams} from '@/actions/teams/teams';
import {getMyPreferences} from '@/actions/users/preferences';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import type {Client} from '@/client/client';
import type {Acknowledgement} from '@/client/core';
import {roleNamesOf} from '@/model/roles/roles';
import type {SessionRecord, TermsOfServiceRecord, UserRecord} from '@/model/users/types';
import {batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {identify} from './session';

/* What a user does about the own account around signing in, and a sign-in that loads less. */

const LOGIN_FAILED = {onFailure: 'LOGIN_FAILURE', signsOut: false} as const;

export const completeLegacyLogin =
    (user: UserRecord): AsyncAction =>
    async (dispatch, _getState, {client}) => {
        dispatch({type: 'RECEIVED_ME', data: user});
        dispatch(identify(user));
        try {
            const [members, unreads] = await Promise.all([client.getMyTeamMembers(), client.getMyTeamUnreads()]);
            const counted = members.map(member => {
                const unread = unreads.find(({team_id}) => team_id === member.team_id);
                return unread ? {...member, mention_count: unread.mention_count, msg_count: unread.msg_count} : member;
            });
            dispatch(setServerVersion(client.getServerVersion()));
            const results = await Promise.all([
                dispatch(getMyPreferences()),
                dispatch(getMyTeams()),
                dispatch(getClientConfig()),
            ]);
            const failed = results.find(({error}) => error);
            if (failed) {
                dispatch(requestFailure('LOGIN_FAILURE', failed.error));
                return {error: failed.error};
            }
            dispatch(batchActions([{type: 'RECEIVED_MY_TEAM_MEMBERS', data: counted}, {type: 'LOGIN_SUCCESS'}]));
            dispatch(loadRolesIfNeeded(roleNamesOf([user, ...members])));
            return {data: true};
        } catch (error) {
            return dispatch(reportFailure(error, LOGIN_FAILED));
        }
    };

const signIn =
    (call: (client: Client, deviceToken: string) => Promise<UserRecord>): AsyncAction =>
    async (dispatch, getState) => {
        dispatch({type: 'LOGIN_REQUEST'});
        const {deviceToken} = getState().entities.general;
        const {data: user, error} = await dispatch(serverCall(client => call(client, deviceToken), LOGIN_FAILED));
        return user ? dispatch(completeLegacyLogin(user)) : {error};
    };

export const login = (loginId: string, password: string, mfaToken = '', ldapOnly = false) =>
    signIn((client, deviceToken) => client.login(loginId, password, mfaToken, deviceToken, ldapOnly));

export const loginById = (id: string, password: string, mfaToken = '') =>
    signIn((client, deviceToken) => client.loginById(id, password, mfaToken, deviceToken));

export const getMe = (): AsyncAction<UserRecord> => async dispatch => {
    const result = await dispatch(
        bindClientFunc<UserRecord>({clientFunc: client => client.getMe(), onSuccess: 'RECEIVED_ME'}),
    );
    if (result.data) {
        dispatch(loadRolesIfNeeded(roleNamesOf([result.data])));
    }
    return result;
};

/** Whether the account asks for a token beside the password. */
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

export const sendPasswordResetEmail = (email: string) =>
    bindClientFunc<Acknowledgement>({clientFunc: client => client.sendPasswordResetEmail(email)});

export const getTermsOfService = () =>
    bindClientFunc<TermsOfServiceRecord>({clientFunc: client => client.getTermsOfService()});

export const updateMyTermsOfServiceStatus =
    (termsOfServiceId: string, accepted: boolean): AsyncAction<Acknowledgement> =>
    async (dispatch, getState) => {
        const result = await dispatch(
            serverCall(client => client.updateMyTermsOfServiceStatus(termsOfServiceId, accepted)),
        );
        if (result.data && accepted) {
            const data = {
                user_id: getCurrentUserId(getState()),
                terms_of_service_id: termsOfServiceId,
                terms_of_service_create_at: Date.now(),
            };
            dispatch({type: 'RECEIVED_TERMS_OF_SERVICE_STATUS', data});
        }
        return result;
    };

export const getSessions = (userId: string) =>
    bindClientFunc<SessionRecord[]>({
        clientFunc: client => client.getSessions(userId),
        onSuccess: 'RECEIVED_SESSIONS',
    });
