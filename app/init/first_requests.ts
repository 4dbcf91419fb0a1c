/*
 * Sends the requests of a new user's first screen as soon as this module is loaded, if the build prescribes the server.
 * `request` in `platform/http.ts` then returns their answers.
 */

import {hasItem} from '@platform/app_storage';
import {requestEarly} from '@platform/http';
import {CURRENT_SERVER_URL} from '@/actions/session/credentials_store';
import {BuildConfig} from '@/config';

const FIRST_PATHS = ['system/ping', 'config/client?format=old'];

if (BuildConfig.AutoSelectServerUrl && !hasItem(CURRENT_SERVER_URL)) {
    for (const path of FIRST_PATHS) {
        const headers = {'X-Requested-With': 'XMLHttpRequest'};
        requestEarly(`${BuildConfig.DefaultServerUrl}/api/v4/${path}`, {headers});
    }
}
