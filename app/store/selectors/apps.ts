import type {AppBindingLocation} from '@/model/apps/constants';
import type {AppBindingRecord, AppFormRecord} from '@/model/apps/types';
import type {GlobalState} from '@/store/state';
import {Types} from '@/utils/empty_function';
import {getFeatureFlagValue} from './config';
import {createSelector} from './create_selector';

/** Whether the server has apps enabled. */
export const appsEnabled = (state: GlobalState): boolean => getFeatureFlagValue(state, 'AppsEnabled') === 'true';

const makeBindingsSelector =
    (getBindings: (state: GlobalState) => AppBindingRecord[]) => (topLocation: AppBindingLocation) =>
        createSelector([appsEnabled, getBindings], (isEnabled, bindings): AppBindingRecord[] =>
            isEnabled && bindings.length
                ? bindings.filter(({location}) => location === topLocation).flatMap(binding => binding.bindings ?? [])
                : Types.EMPTY_ARRAY,
        );

/** Creates a selector for the app bindings at a location in the current channel. Empty if apps are disabled. */
export const makeAppBindingsSelector = makeBindingsSelector(state => state.entities.apps.bindings);

/** Like `makeAppBindingsSelector`, but for the open thread of another channel. */
export const makeRHSAppBindingSelector = makeBindingsSelector(state => state.entities.apps.threadBindings);

/** The id of the channel that the stored app bindings for threads belong to. */
export const getThreadAppsBindingsChannelId = (state: GlobalState): string =>
    state.entities.apps.threadBindingsChannelId;

/** The form of an app's command in the current channel, by the key that `getForm` builds. Undefined until loaded. */
export const getAppCommandForm = (state: GlobalState, key: string): AppFormRecord | undefined =>
    state.entities.apps.bindingsForms[key];

/** Like `getAppCommandForm`, but for the open thread of another channel. */
export const getAppRHSCommandForm = (state: GlobalState, key: string): AppFormRecord | undefined =>
    state.entities.apps.threadBindingsForms[key];
