import type {ChannelRecord} from '@/model/channels/types';
import type {RemoteClusterRecord} from '@/model/server';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';
import {id, label, list, record} from './shape';

/** A channel shared with other organisations. It has no type and no post counts. */
export type SharedChannelRecord = Pick<
    ChannelRecord,
    'id' | 'team_id' | 'name' | 'display_name' | 'header' | 'purpose' | 'creator_id' | 'create_at' | 'update_at'
>;

/** Requests the channels shared with other organisations, and information about the servers of those. */
export const SharedChannelsMixin = (api: ClientCore) => ({
    getRemoteClusterInfo: async (remote_id: string): Promise<RemoteClusterRecord> => ({
        ...(await api.get(
            record<RemoteClusterRecord>({display_name: label}),
            path`/sharedchannels/remote_info/${remote_id}`,
        )),
        remote_id,
    }),
    getSharedChannels: (teamId: string, page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get(list(record<SharedChannelRecord>({id, display_name: label})), path`/sharedchannels/${teamId}`, {
            page,
            per_page,
        }),
});
