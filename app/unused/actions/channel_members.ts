/*
 * Loads channel memberships from the server: a page of a channel's members, chosen users, one
 * user, or the signed-in user. Each request pairs a client call with the action type for its
 * result. The two list loaders share one type, while a single member and the user's own membership
 * have types of their own. Of these functions, only the paged one goes on to ask for profiles.
 */
import {type AsyncAction, bindClientFunc} from '@/actions/server_call';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import type {ChannelMemberRecord} from '@/model/channels/types';
import {General} from '@/model/general';

/** Loads a page of members, and the profiles that the store lacks. */
export const getChannelMembers =
    (channelId: string, page = 0, perPage: number = General.CHANNELS_CHUNK_SIZE): AsyncAction<ChannelMemberRecord[]> =>
    async dispatch => {
        const result = await dispatch(
            bindClientFunc<ChannelMemberRecord[]>({
                clientFunc: client => client.getChannelMembers(channelId, page, perPage),
                onSuccess: 'RECEIVED_CHANNEL_MEMBERS',
            }),
        );
        // The profiles are not awaited, so callers get the members first and must cope with user
        // ids that have no profile yet.
        if (result.data) {
            dispatch(getMissingProfilesByIds(result.data.map(({user_id}) => user_id)));
        }
        return result;
    };

export const getChannelMembersByIds = (channelId: string, userIds: string[]) =>
    bindClientFunc<ChannelMemberRecord[]>({
        clientFunc: client => client.getChannelMembersByIds(channelId, userIds),
        onSuccess: 'RECEIVED_CHANNEL_MEMBERS',
    });

export const getChannelMember = (channelId: string, userId: string) =>
    bindClientFunc<ChannelMemberRecord>({
        clientFunc: client => client.getChannelMember(channelId, userId),
        onSuccess: 'RECEIVED_CHANNEL_MEMBER',
    });

/** Loads the signed-in user's membership in a channel. */
export const getMyChannelMember = (channelId: string) =>
    bindClientFunc<ChannelMemberRecord>({
        clientFunc: client => client.getMyChannelMember(channelId),
        onSuccess: 'RECEIVED_MY_CHANNEL_MEMBER',
    });
