/*
 * Loads the terms of service, and records whether the signed-in user accepted them, along with the
 * id of the terms that the answer refers to.
 */
import type {TermsOfServiceRecord} from '@/model/users/types';
import type {ClientCore} from './core';
import {path} from './path';
import {noData} from './response_shapes';
import {record} from './shape';

export const TermsOfServiceMixin = (api: ClientCore) => ({
    getTermsOfService: () => api.get(record<TermsOfServiceRecord>(), path`/terms_of_service`),
    updateMyTermsOfServiceStatus: (termsOfServiceId: string, accepted: boolean) =>
        api.post(noData, path`/users/me/terms_of_service`, {termsOfServiceId, accepted}),
});
