import {bindClientFunc} from '@/actions/frame';
import type {RemoteClusterRecord} from '@/model/server';
import type {BotRecord} from '@/model/users/types';

/* Whom the user has to do with beside people of this server. */

export const loadBot = (userId: string) =>
    bindClientFunc<BotRecord>({clientFunc: client => client.getBot(userId), onSuccess: 'RECEIVED_BOT_ACCOUNT'});

/** The organisation that a shared user comes from. */
export const getRemoteClusterInfo = (remoteId: string) =>
    bindClientFunc<RemoteClusterRecord>({
        clientFunc: client => client.getRemoteClusterInfo(remoteId),
        onSuccess: 'REMOTE_CLUSTER_INFO_RECEIVED',
    });
