import {analytics} from '@/analytics';
import {BuildConfig} from '@/config';
import {getConfig} from '@/store/selectors/config';
import type {Thunk} from '@/store/store';

/** Starts telling how the app is used, where both the server and the build want it. */
export const configureAnalytics = (): Thunk<Promise<void>> => async (_dispatch, getState) => {
    const config = getConfig(getState());
    if (config.DiagnosticsEnabled === 'true' && config.DiagnosticId && BuildConfig.RudderApiKey) {
        await analytics.init(config);
    }
};
