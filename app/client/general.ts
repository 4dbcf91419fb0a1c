import type {LinkMetadata} from '@/model/posts/types';
import type {RoleRecord} from '@/model/roles/roles';
import type {ClientConfig, DataRetentionPolicies} from '@/model/server';
import {ServerRequestError} from '@/model/server_error';
import {PER_PAGE_DEFAULT} from './constants';
import type {Acknowledgement, ClientCore} from './core';
import {path} from './path';

type PolicyPage<K extends 'teams' | 'channels'> = {
    policies: NonNullable<DataRetentionPolicies[K]>;
    total_count: number;
};

export const general = (api: ClientCore) => ({
    ping: () => api.get<Acknowledgement>(path`/system/ping`, {time: api.now()}),
    getClientConfigOld: () => api.get<ClientConfig>(path`/config/client`, {format: 'old'}),
    logClientError: async (message: string, level = 'ERROR') => {
        if (!api.enableLogging) {
            throw new ServerRequestError(api.url, {message: 'Logging disabled.', url: `${api.getBaseRoute()}/logs`});
        }
        return api.post<Acknowledgement>(path`/logs`, {message, level});
    },
    getTimezones: () => api.get<string[]>(path`/system/timezones`),
    getRolesByNames: (names: string[]) => api.post<RoleRecord[]>(path`/roles/names`, names),

    getGlobalDataRetentionPolicy: () =>
        api.get<NonNullable<DataRetentionPolicies['global']>>(path`/data_retention/policy`),
    getTeamDataRetentionPolicies: (userId: string, page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get<PolicyPage<'teams'>>(path`/users/${userId}/data_retention/team_policies`, {page, per_page}),
    getChannelDataRetentionPolicies: (userId: string, page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get<PolicyPage<'channels'>>(path`/users/${userId}/data_retention/channel_policies`, {page, per_page}),

    getOpenGraphMetadata: (url: string) => api.post<LinkMetadata>(path`/opengraph`, {url}),
    /** Where a link leads to in the end; nothing for no link. */
    getRedirectLocation: async (url: string) =>
        url ? api.get<{location: string}>(path`/redirect_location`, {url}) : undefined,
});
