import {userAgent} from '@platform/device';
import {getConfig} from '@platform/managed_config';
import {AppEventEmitter} from '@/model/events';
import {analytics} from '../analytics';
import {BuildConfig} from '../config';
import {createClient} from './client';

/** The client that the app uses. */
export const Client4 = createClient({
    customHeaders: BuildConfig.CustomRequestHeaders,
    trackAPI: (event, properties) => analytics.trackAPI(event, properties),
    onServerVersionChanged: version => AppEventEmitter.emit('server_version_changed', version),
});

/**
 * Reads the managed configuration for `getCachedConfig`, and adds the "User-Agent" header to all requests from then on.
 * Browsers may ignore this header.
 */
export async function configureNetworkTransport(): Promise<true> {
    await getConfig();
    Client4.setUserAgent(userAgent);
    return true;
}

configureNetworkTransport();
