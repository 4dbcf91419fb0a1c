import type {GlobalState} from '@/store/state';
import {getFeatureFlagValue} from './config';

/** Whether apps on the server may add to the client. */
export const appsEnabled = (state: GlobalState): boolean => getFeatureFlagValue(state, 'AppsEnabled') === 'true';

/** The channel of the thread that apps were last asked about. */
export const getThreadAppsBindingsChannelId = (state: GlobalState): string =>
    state.entities.apps.threadBindingsChannelId;
