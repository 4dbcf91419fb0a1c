import {hasItem} from '@platform/app_storage';
import {requestEarly} from '@platform/http';
import {CURRENT_SERVER_URL} from '@/actions/session/credentials_store';
import {BuildConfig} from '@/config';

/** The requests of a new user's first screen, sent while the rest of the app is still loading. */
const FIRST_PATHS = ['system/ping', 'config/client?format=old'];

if (BuildConfig.AutoSelectServerUrl && !hasItem(CURRENT_SERVER_URL)) {
    for (const path of FIRST_PATHS) {
        const headers = {'X-Requested-With': 'XMLHttpRequest'};
        requestEarly(`${BuildConfig.DefaultServerUrl}/api/v4/${path}`, {headers});
    }
}
