import {type AsyncAction, bindClientFunc, callServer} from '@/actions/server_call';
import type {Acknowledgement} from '@/client/response_shapes';
import type {SessionRecord, TermsOfServiceRecord} from '@/model/users/types';
import {getCurrentUserId} from '@/store/selectors/current';

/* Requests about the user's account around signing in. */

export const sendPasswordResetEmail = (email: string) =>
    bindClientFunc<Acknowledgement>({clientFunc: client => client.sendPasswordResetEmail(email)});

/** Fetches the terms of service without storing them. */
export const getTermsOfService = () =>
    bindClientFunc<TermsOfServiceRecord>({clientFunc: client => client.getTermsOfService()});

/** Tells the server whether the user accepts the terms. Only an acceptance is also put into the store. */
export const updateMyTermsOfServiceStatus =
    (termsOfServiceId: string, accepted: boolean): AsyncAction<Acknowledgement> =>
    async (dispatch, getState) => {
        const result = await dispatch(
            callServer(client => client.updateMyTermsOfServiceStatus(termsOfServiceId, accepted)),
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

/** Loads a user's sessions on all devices, and stores them in place of the last ones. */
export const getSessions = (userId: string) =>
    bindClientFunc<SessionRecord[]>({
        clientFunc: client => client.getSessions(userId),
        onSuccess: 'RECEIVED_SESSIONS',
    });
