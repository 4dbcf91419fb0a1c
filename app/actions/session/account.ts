import {type AsyncAction, bindClientFunc, serverCall} from '@/actions/frame';
import type {Acknowledgement} from '@/client/answers';
import type {SessionRecord, TermsOfServiceRecord} from '@/model/users/types';
import {getCurrentUserId} from '@/store/selectors/current';

/* What a user does about the own account around signing in. */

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
