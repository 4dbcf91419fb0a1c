import type {RemoteClusterRecord} from '@/model/server';
import type {ById} from '@/utils/records';
import {put} from '@/utils/records';
import {combineReducers, slice} from '../slice';

export interface RemoteClusterTypes {
    REMOTE_CLUSTER_INFO_RECEIVED: {data: RemoteClusterRecord};
}

/** The other servers with which channels are shared. */
export const remoteCluster = combineReducers({
    info: slice<ById<RemoteClusterRecord>>(
        {},
        {REMOTE_CLUSTER_INFO_RECEIVED: (info, {data}) => put(info, data.remote_id, data)},
    ),
});
