import type {Load} from '@/actions/loads';
import {type AsyncAction, bindClientFunc, callServer} from '@/actions/server_call';
import type {ChannelStatsRecord} from '@/model/channels/types';

/** Loads the numbers of members, guests and pinned posts of a channel. */
export const getChannelStats = (channelId: string) =>
    bindClientFunc<ChannelStatsRecord>({
        clientFunc: client => client.getChannelStats(channelId),
        onSuccess: 'RECEIVED_CHANNEL_STATS',
    });

/** Describes the load of a channel's stats. Use it with `useLoad`. */
export const channelStats = (channelId: string): Load => ({
    key: `stats of channel ${channelId}`,
    run: getChannelStats(channelId),
});

/**
 * Loads how many members of each group the channel has and, with `includeTimezones`, in how many time zones they are.
 */
export const getChannelMemberCountsByGroup =
    (channelId: string, includeTimezones: boolean): AsyncAction =>
    async dispatch => {
        const {data: memberCounts, error} = await dispatch(
            callServer(client => client.getChannelMemberCountsByGroup(channelId, includeTimezones), {report: false}),
        );
        if (error) {
            return {error};
        }
        if (memberCounts?.length) {
            dispatch({type: 'RECEIVED_CHANNEL_MEMBER_COUNTS_BY_GROUP', data: {channelId, memberCounts}});
        }
        return {data: true};
    };

/** Describes the load of the group members in a channel. Use it with `useLoad`. */
export const memberCountsByGroup = (channelId: string, includeTimezones: boolean): Load => ({
    key: `member counts by group of channel ${channelId}${includeTimezones ? ' with time zones' : ''}`,
    run: getChannelMemberCountsByGroup(channelId, includeTimezones),
});

/** Fetches the distinct time zones of the members, without storing them. */
export const getChannelTimezones = (channelId: string) => callServer(client => client.getChannelTimezones(channelId));

/** Describes the load of the members' time zones. Use it with `useLoad`. */
export const channelTimezones = (channelId: string): Load<string[]> => ({
    key: `time zones of channel ${channelId}`,
    run: getChannelTimezones(channelId),
});
