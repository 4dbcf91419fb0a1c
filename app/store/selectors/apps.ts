import type {AppBindingLocation} from '@/model/apps/constants';
import type {AppBindingRecord, AppFormRecord} from '@/model/apps/types';
import type {GlobalState} from '@/store/state';
import {Types} from '@/utils/empty_function';
import {getFeatureFlagValue} from './config';
import {createSelector} from './memoize/create';

/** Whether the server has its apps framework switched on. */
export const appsEnabled = (state: GlobalState): boolean => getFeatureFlagValue(state, 'AppsEnabled') === 'true';

const makeBindingsSelector =
    (getBindings: (state: GlobalState) => AppBindingRecord[]) => (topLocation: AppBindingLocation) =>
        createSelector([appsEnabled, getBindings], (isEnabled, bindings): AppBindingRecord[] =>
            isEnabled && bindings.length
                ? bindings.filter(({location}) => location === topLocation).flatMap(binding => binding.bindings ?? [])
                : Types.EMPTY_ARRAY,
        );

/** The app bindings at a location in the current channel. */
export const makeAppBindingsSelector = makeBindingsSelector(state => state.entities.apps.bindings);

/** The app bindings at a location in the open thread of another channel. */
export const makeRHSAppBindingSelector = makeBindingsSelector(state => state.entities.apps.threadBindings);

/** The channel of the thread whose app bindings the store holds. */
export const getThreadAppsBindingsChannelId = (state: GlobalState): string =>
    state.entities.apps.threadBindingsChannelId;

export const getAppCommandForm = (state: GlobalState, key: string): AppFormRecord | undefined =>
    state.entities.apps.bindingsForms[key];

export const getAppRHSCommandForm = (state: GlobalState, key: string): AppFormRecord | undefined =>
    state.entities.apps.threadBindingsForms[key];
