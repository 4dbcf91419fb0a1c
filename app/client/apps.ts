import type {AppBindingRecord, AppCallRequest, AppCallResponse} from '@/model/apps/types';
import * as a from './answers';
import type {ClientCore} from './core';
import {buildQueryString} from './query';

const USER_AGENT = 'mobile';

export function apps(api: ClientCore) {
    const getAppsProxyRoute = () => `${api.url}/plugins/com.halvane.apps`;
    return {
        getAppsProxyRoute,
        executeAppCall: (call: AppCallRequest, type: string) =>
            api.send(a.record<AppCallResponse>(), 'post', `${getAppsProxyRoute()}/api/v1/call`, {
                ...call,
                path: `${call.path}/${type}`,
                context: {...call.context, user_agent: USER_AGENT},
            }),
        getAppsBindings: (userId: string, channelId: string, teamId: string) => {
            const query = {user_id: userId, channel_id: channelId, team_id: teamId, user_agent: USER_AGENT};
            return api.send(
                a.list(a.record<AppBindingRecord>()),
                'get',
                `${getAppsProxyRoute()}/api/v1/bindings${buildQueryString(query)}`,
            );
        },
    };
}
