import {analytics} from '@/analytics';
import {BuildConfig} from '@/config';
import {getConfig} from '@/store/selectors/config';
import type {Thunk} from '@/store/store';

/** Starts the usage analytics when both the server and the build enable them. */
export const configureAnalytics = (): Thunk<Promise<void>> => async (_dispatch, getState) => {
    const config = getConfig(getState());
    if (config.DiagnosticsEnabled === 'true' && config.DiagnosticId && BuildConfig.RudderApiKey) {
        try {
            await analytics.init(config);
        } catch (error) {
            // The user can sign in without analytics.
            console.error(error);
        }
    }
};
