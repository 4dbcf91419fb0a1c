import {analytics} from '@/analytics';
import {BuildConfig} from '@/config';
import {getConfig} from '@/store/selectors/config';
import type {Thunk} from '@/store/store';

/** Starts the usage analytics if both the server and the build enable them, and stops them otherwise. */
export const configureAnalytics = (): Thunk<Promise<void>> => async (_dispatch, getState) => {
    const config = getConfig(getState());
    const isEnabled = config.DiagnosticsEnabled === 'true' && config.DiagnosticId && BuildConfig.RudderApiKey;
    try {
        await (isEnabled ? analytics.init(config) : analytics.stop());
    } catch (error) {
        // The user can sign in without analytics.
        console.error(error);
    }
};
