import {perServices, type Services} from '@/services';
import type {Thunk} from '@/store/store';

/** A running request that tells the server that the user views a channel. */
interface ViewReport {
    /** The user has seen more since the request was sent. */
    isOutdated: boolean;
    done: Promise<void>;
}

/** By channel. */
export const runningReportsOf = perServices('view reports', () => new Map<string, ViewReport>());

/** The number of times that each channel was read, on this device or another. */
const readingsOf = perServices('read channels', () => new Map<string, number>());

/**
 * Records that a channel was read, here or on another device. The unread counts in running requests are outdated then:
 * see `watchReadings`.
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

/**
 * By channel, until when the server may count posts as read that the app did not have yet: a message or a report has reached
 * it during an outage or a resync.
 */
export const readUnseenUntilOf = perServices('channels read unseen', () => new Map<string, number>());

/** Waits until a running report about a channel has reached the server, so that it counts correctly. */
export const waitForViewReport = (services: Services, channelId: string): Promise<void> | undefined =>
    runningReportsOf(services).get(channelId)?.done;
