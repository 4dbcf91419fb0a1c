import {type AsyncAction, reportFailure} from '@/actions/server_call';
import type {DataRetentionPolicies} from '@/model/server';
import {getCurrentUserId} from '@/store/selectors/current';
import {isMinimumServerVersion} from '@/utils/version';

interface Page<T> {
    policies: T[];
    total_count: number;
}

async function fetchAll<T>(fetchPage: (page: number) => Promise<Page<T>>): Promise<T[]> {
    const all: T[] = [];
    for (let page = 0; ; page++) {
        const {policies, total_count} = await fetchPage(page);
        all.push(...policies);
        // An empty page ends the loop even when `total_count` is too high.
        if (all.length >= total_count || !policies.length) {
            return all;
        }
    }
}

/** Loads how long messages are kept: the server's policy, and the exceptions for the user's teams and channels. */
export const getDataRetentionPolicy =
    (): AsyncAction<Required<DataRetentionPolicies>> =>
    async (dispatch, getState, {client}) => {
        // Right after the first sign-in the store may not have its user yet.
        const userId = getCurrentUserId(getState()) || 'me';
        try {
            const global = await client.getGlobalDataRetentionPolicy();
            // The client knows the version from the first response on, the store only some time after signing in.
            const hasTeamPolicies = isMinimumServerVersion(client.getServerVersion(), 5, 37);
            const data = {
                global,
                teams: hasTeamPolicies ? await fetchAll(page => client.getTeamDataRetentionPolicies(userId, page)) : [],
                channels: hasTeamPolicies
                    ? await fetchAll(page => client.getChannelDataRetentionPolicies(userId, page))
                    : [],
            };
            dispatch({type: 'RECEIVED_DATA_RETENTION_POLICY', data});
            return {data};
        } catch (error) {
            return dispatch(reportFailure(error, {onFailure: 'RECEIVED_DATA_RETENTION_POLICY'}));
        }
    };
