import type {TermsOfServiceRecord} from '@/model/users/types';
import * as a from './answers';
import type {ClientCore} from './core';
import {path} from './path';

export const termsOfService = (api: ClientCore) => ({
    getTermsOfService: () => api.get(a.record<TermsOfServiceRecord>(), path`/terms_of_service`),
    updateMyTermsOfServiceStatus: (termsOfServiceId: string, accepted: boolean) =>
        api.post(a.done, path`/users/me/terms_of_service`, {termsOfServiceId, accepted}),
});
