import type {TermsOfServiceRecord} from '@/model/users/types';
import type {Acknowledgement, ClientCore} from './core';
import {path} from './path';

export const termsOfService = (api: ClientCore) => ({
    getTermsOfService: () => api.get<TermsOfServiceRecord>(path`/terms_of_service`),
    updateMyTermsOfServiceStatus: (termsOfServiceId: string, accepted: boolean) =>
        api.post<Acknowledgement>(path`/users/me/terms_of_service`, {termsOfServiceId, accepted}),
});
