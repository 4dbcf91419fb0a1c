import type {LinkMetadata} from '@/model/posts/types';
import type {ClientConfig, DataRetentionPolicies} from '@/model/server';
import {ServerRequestError} from '@/model/server_error';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';
import {acknowledgementShape, noData, roleShape} from './response_shapes';
import {id, list, record} from './shape';

type PolicyPage<K extends 'teams' | 'channels'> = {
    policies: NonNullable<DataRetentionPolicies[K]>;
    total_count: number;
};

const policies = <K extends 'teams' | 'channels'>() => record<PolicyPage<K>>({policies: list(record())} as never);

/** Operations for the server's ping, configuration, log, time zones, roles and data retention, and for links. */
export const GeneralMixin = (api: ClientCore) => ({
    ping: () => api.get(acknowledgementShape, path`/system/ping`, {time: api.now()}),
    /** Loads the configuration, and takes over from it whether the server accepts error reports. */
    getClientConfigOld: async () => {
        const config = await api.get(record<ClientConfig>(), path`/config/client`, {format: 'old'});
        api.setEnableLogging(config.EnableDeveloper === 'true');
        api.setDiagnosticId(config.DiagnosticId ?? '');
        return config;
    },
    /** Throws without a request if the server accepts no error reports. */
    logClientError: async (message: string, level = 'ERROR') => {
        if (!api.enableLogging) {
            throw new ServerRequestError(api.url, {message: 'Logging disabled.', url: `${api.getBaseRoute()}/logs`});
        }
        return api.post(noData, path`/logs`, {message, level});
    },
    getTimezones: () => api.get(list(id), path`/system/timezones`),
    getRolesByNames: (names: string[]) => api.post(list(roleShape), path`/roles/names`, names),

    getGlobalDataRetentionPolicy: () =>
        api.get(record<NonNullable<DataRetentionPolicies['global']>>(), path`/data_retention/policy`),
    getTeamDataRetentionPolicies: (userId: string, page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get(policies<'teams'>(), path`/users/${userId}/data_retention/team_policies`, {page, per_page}),
    getChannelDataRetentionPolicies: (userId: string, page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get(policies<'channels'>(), path`/users/${userId}/data_retention/channel_policies`, {page, per_page}),

    getOpenGraphMetadata: (url: string) => api.post(record<LinkMetadata>(), path`/opengraph`, {url}),
    /** Resolves a short link. An empty URL sends no request. */
    getRedirectLocation: async (url: string) =>
        url ? api.get(record<{location: string}>(), path`/redirect_location`, {url}) : undefined,
});
