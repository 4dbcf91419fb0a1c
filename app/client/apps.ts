import {AppCallTypes} from '@/model/apps/constants';
import type {AppCallRequest} from '@/model/apps/types';
import type {ClientCore} from './core';
import {appAnswerShape, appBindingShape, appOptionsShape} from './form_shapes';
import {buildQueryString} from './query';
import {list} from './shape';

const USER_AGENT = 'mobile';

/** Operations of the apps framework: app calls, and the commands and buttons of apps. */
export function AppsMixin(api: ClientCore) {
    const getAppsProxyRoute = () => `${api.url}/plugins/com.halvane.apps`;
    return {
        getAppsProxyRoute,
        /** Calls an app. `type` is the last part of the path, such as "submit". */
        executeAppCall: (call: AppCallRequest, type: string) =>
            api.send(
                type === AppCallTypes.LOOKUP ? appOptionsShape : appAnswerShape,
                'post',
                `${getAppsProxyRoute()}/api/v1/call`,
                {...call, path: `${call.path}/${type}`, context: {...call.context, user_agent: USER_AGENT}},
            ),
        getAppsBindings: (userId: string, channelId: string, teamId: string) => {
            const query = {user_id: userId, channel_id: channelId, team_id: teamId, user_agent: USER_AGENT};
            return api.send(
                list(appBindingShape),
                'get',
                `${getAppsProxyRoute()}/api/v1/bindings${buildQueryString(query)}`,
            );
        },
    };
}
