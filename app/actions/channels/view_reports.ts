import type {ChannelMemberRecord} from '@/model/channels/types';
import {perServices, type Services} from '@/services';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import type {Thunk} from '@/store/store';

/** A running request that tells the server that the user views a channel. */
interface ViewReport {
    /** The user has seen more since the request was sent. */
    isOutdated: boolean;
    done: Promise<void>;
}

/** By channel. */
export const runningReportsOf = perServices('view reports', () => new Map<string, ViewReport>());

/** The number of times that each channel was read or marked as unread, on this device or another. */
const readingsOf = perServices('read channels', () => new Map<string, number>());

/**
 * Records that a channel was read or marked as unread, here or on another device. The unread counts in running requests are
 * outdated then: see `watchReadings`.
 */
export const recordReading =
    (channelId: string): Thunk =>
    (_dispatch, _getState, services) => {
        const readings = readingsOf(services);
        readings.set(channelId, (readings.get(channelId) ?? 0) + 1);
    };

/**
 * Call this before a request for memberships. The returned function gives the channels that were read around that time:
 * for these, the answer may hold outdated unread counts.
 */
export function watchReadings(services: Services): () => string[] {
    const reported = [...runningReportsOf(services).keys()];
    const before = new Map(readingsOf(services));
    const wasRead = (id: string) => readingsOf(services).get(id) !== before.get(id);
    return () => [...reported, ...[...readingsOf(services).keys()].filter(wasRead)];
}

/** The messages and reports of this device that make the server count a channel as read. */
interface ReadRequests {
    running: number;
    /** By the server's clock. */
    lastEndedAt: number;
}

/** By channel, unless the server is known to be right. */
export const readRequestsOf = perServices('read requests', () => new Map<string, ReadRequests>());

/**
 * Returns when this device last made the server count a channel as read, by a message or a report. Infinity while such a
 * request is running. A later view time comes from another device.
 */
export function getMarkedReadAt(services: Services, channelId: string): number {
    const {running = 0, lastEndedAt = 0} = readRequestsOf(services).get(channelId) ?? {};
    return running ? Number.POSITIVE_INFINITY : lastEndedAt;
}

/**
 * Whether the server counts more posts of a channel as read than the store, but only because of a message or a report of
 * this device. The user may not have seen these posts.
 */
export const countsUnseenAsRead =
    (received: ChannelMemberRecord): Thunk<boolean> =>
    (_dispatch, getState, services) => {
        const {channel_id: id, msg_count, last_viewed_at} = received;
        const stored = getMyChannelMember(getState(), id);
        return msg_count > (stored?.msg_count ?? msg_count) && last_viewed_at <= getMarkedReadAt(services, id);
    };

/** Waits until a running report about a channel has reached the server, so that it counts correctly. */
export const waitForViewReport = (services: Services, channelId: string): Promise<void> | undefined =>
    runningReportsOf(services).get(channelId)?.done;
