import {put} from '../records';
import {combine, slice} from '../slice';
import type {RemoteClusterRecord} from '../types/general';
import type {ById} from '../types/state';

/** The other servers with which channels are shared. */
export const remoteCluster = combine({
    info: slice<ById<RemoteClusterRecord>>(
        {},
        {REMOTE_CLUSTER_INFO_RECEIVED: (info, {data}) => put(info, data.remote_id, data)},
    ),
});
