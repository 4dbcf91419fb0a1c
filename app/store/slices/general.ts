import type {ClientConfig, DataRetentionPolicies} from '@/model/server';
import type {GeneralState} from '@/store/state';
import {merge} from '@/utils/records';
import {combineReducers, type NoData, slice} from '../slice';

export interface GeneralTypes {
    /** `data` says whether the app is visible. */
    RECEIVED_APP_STATE: {data: boolean};
    RECEIVED_APP_DEVICE_TOKEN: {data: string};
    /** No slice handles this action. */
    PING_RESET: NoData;
    RECEIVED_SERVER_VERSION: {data: string};
    /** Merges the settings into the stored ones. */
    CLIENT_CONFIG_RECEIVED: {data: ClientConfig};
    /** No slice handles this action: the stored settings stay. */
    CLIENT_CONFIG_RESET: NoData;
    RECEIVED_DATA_RETENTION_POLICY: {data?: DataRetentionPolicies; error?: unknown};
    SUPPORTED_TIMEZONES_RECEIVED: {data: string[]};

    /* Unused: only app/unused dispatches these, if anything. */
    RECEIVED_APP_CREDENTIALS: {data: {url?: string}};
}

/** Settings and state of the server and the app as a whole. */
export const general = combineReducers<GeneralState>({
    appState: slice(false, {RECEIVED_APP_STATE: (_, {data}) => data}),
    credentials: slice<GeneralState['credentials']>(
        {},
        {
            RECEIVED_APP_CREDENTIALS: (credentials, {data}) => merge(credentials, data),
            LOGIN: (_, {data}) => ({url: data.url}),
        },
    ),
    config: slice<ClientConfig>(
        {},
        {
            CLIENT_CONFIG_RECEIVED: (config, {data}) => merge(config, data),
            LOGIN: (config, {data}) => merge(config, data.config ?? {}),
        },
    ),
    dataRetention: slice<GeneralState['dataRetention']>(
        {policies: {}, lastCleanUpAt: null},
        {
            // After a failed request the stored policies still apply.
            RECEIVED_DATA_RETENTION_POLICY: (retention, {data}) => (data ? {...retention, policies: data} : retention),
        },
    ),
    deviceToken: slice('', {RECEIVED_APP_DEVICE_TOKEN: (_, {data}) => data}),
    serverVersion: slice('', {RECEIVED_SERVER_VERSION: (_, {data}) => data}),
    timezones: slice<string[]>([], {SUPPORTED_TIMEZONES_RECEIVED: (_, {data}) => data}),
});
