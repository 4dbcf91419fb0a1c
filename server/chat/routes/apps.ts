import {ApiError} from '../errors';
import type {Routes} from '../http';

/** The server has no apps installed: nothing offers itself, and there is nobody to call. */
export const apps: Routes = plugins => {
    const path = '/com.halvane.apps/api/v1';

    plugins.get(`${path}/bindings`, c => c.json([]));

    plugins.post(`${path}/call`, () => {
        throw new ApiError(501, 'apps.call.no_apps.app_error', 'No apps are installed on this server.');
    });
};
