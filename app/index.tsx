import './init/first_requests';
import {showStartColor} from '@platform/start_color';

const RETRY_DELAY_MS = 1000;

/**
 * Loads the app, and tries again after failures: on the first visit, no file is cached yet. The retry functions of the
 * app are in the files that this loads.
 */
async function loadApp(retries = 10): Promise<typeof import('./init/launch')> {
    try {
        return await import('./init/launch');
    } catch (error) {
        if (retries === 0) {
            throw error;
        }
        await new Promise(resolve => setTimeout(resolve, RETRY_DELAY_MS));
        return loadApp(retries - 1);
    }
}

showStartColor();

// `first_requests` has sent requests to the server, which responds while this file is loading.
loadApp().then(({startApp}) => startApp());
