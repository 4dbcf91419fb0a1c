import type {Client} from '@/client/client';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {perServices, type Services} from '@/services';
import {getChannelsIdForTeam, getStoredChannel} from '@/store/selectors/channels/channels';
import {getMyChannelMemberships} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {byId} from '@/utils/records';
import {watchReadings} from './view_reports';

export interface MyChannels {
    channels: ChannelRecord[];
    members: ChannelMemberRecord[];
}

/**
 * Creates a request for `callServer`, which loads the user's channels in a team, the direct and group channels, and the
 * memberships. Includes the channels archived since the last disconnect, or all archived ones if the store lacks some.
 */
export const requestMyChannels =
    (state: GlobalState, teamId: string) =>
    async (client: Client): Promise<MyChannels> => {
        // After a reconnect, the channels archived since the disconnect are missing.
        const since = Math.min(state.websocket.lastConnectAt, state.websocket.lastDisconnectAt);
        const [channels, members] = await Promise.all([
            client.getMyChannels(teamId, true, since),
            client.getMyChannelMembers(teamId),
        ]);
        // Others were archived earlier, before the team was first opened or while another one was open.
        const sentIds = new Set(channels.map(byId));
        const isMissing = ({channel_id: id}: ChannelMemberRecord) =>
            !sentIds.has(id) && !getStoredChannel(state, id)?.delete_at;
        const lacksArchived = since > 0 && members.some(isMissing);
        return {channels: lacksArchived ? await client.getMyChannels(teamId, true) : channels, members};
    };

/** The ids of the channels that the user has left, in this order. */
const leavingsOf = perServices('left channels', (): string[] => []);

/** Records that the user has left a channel, so that an older answer doesn't add it again. */
export const recordLeaving =
    (channelId: string): Thunk =>
    (_dispatch, _getState, services) => {
        leavingsOf(services).push(channelId);
    };

interface Changes {
    /** Channels that were read around the time of the request, so that the answer may hold outdated unread counts. */
    readIds: string[];
    /** Channels that the user has left since the request. */
    leftIds: string[];
}

/** Call this before a request for memberships. The returned function gives the changes that the answer may lack. */
export function watchMemberships(services: Services): () => Changes {
    const getReadings = watchReadings(services);
    const {length} = leavingsOf(services);
    return () => ({readIds: getReadings(), leftIds: leavingsOf(services).slice(length)});
}

type ReadState = Pick<
    ChannelMemberRecord,
    'msg_count' | 'msg_count_root' | 'mention_count' | 'mention_count_root' | 'last_viewed_at'
>;

export const getReadState = (member: ChannelMemberRecord): ReadState => {
    const {msg_count, msg_count_root, mention_count, mention_count_root, last_viewed_at} = member;
    return {msg_count, msg_count_root, mention_count, mention_count_root, last_viewed_at};
};

const hasReadStateChanged = (before: ChannelMemberRecord, after: ChannelMemberRecord): boolean => {
    const old = getReadState(before);
    return Object.entries(getReadState(after)).some(([field, value]) => value !== old[field as keyof ReadState]);
};

/** Lays the fields that changed during the request over the answer, which may be older than the change. */
function withLocalChanges<T extends object>(received: T, before?: T, after?: T): T {
    const hasChanged = ([field, value]: [string, unknown]) => value !== before?.[field as keyof T];
    return before && after && before !== after
        ? {...received, ...Object.fromEntries(Object.entries(after).filter(hasChanged))}
        : received;
}

interface Answer extends Changes {
    stateAtRequest: GlobalState;
    members: ChannelMemberRecord[];
}

interface Reconciled {
    members: ChannelMemberRecord[];
    /** The ids of the user's channels at the time of the request. The user has left those that the answer lacks. */
    previousIds: string[];
    /** The ids of the channels to fetch again, because their unread counts are uncertain. */
    outdatedIds: string[];
}

/** Merges received memberships with the changes made on this device during the request. */
export function reconcile(
    state: GlobalState,
    teamId: string,
    {stateAtRequest, readIds, leftIds, members}: Answer,
): Reconciled {
    const before = getMyChannelMemberships(stateAtRequest);
    const after = getMyChannelMemberships(state);
    const isOutdated = ({channel_id: id}: ChannelMemberRecord): boolean => {
        const [old, stored] = [before[id], after[id]];
        return readIds.includes(id) || Boolean(old && stored && hasReadStateChanged(old, stored));
    };
    return {
        members: members
            // Leaves out the channels that the user has left during the request.
            .filter(({channel_id: id}) => id in after || !(id in before || leftIds.includes(id)))
            .map(member => {
                const stored = after[member.channel_id];
                const merged = withLocalChanges(member, before[member.channel_id], stored);
                return stored && isOutdated(member) ? {...merged, ...getReadState(stored)} : merged;
            }),
        previousIds: getChannelsIdForTeam(stateAtRequest, teamId).filter(id => id in before),
        outdatedIds: members.filter(isOutdated).map(({channel_id}) => channel_id),
    };
}
