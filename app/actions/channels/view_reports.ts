import {perServices, type Services} from '@/services';
import type {Thunk} from '@/store/store';

/** A running request that tells the server which channel the user views, and which one they came from. */
export interface ViewReport {
    channelId: string;
    previousChannelId: string;
    /** The user has read more since the request was sent. */
    isOutdated: boolean;
    done: Promise<void>;
}

export const runningReportsOf = perServices('view reports', () => new Set<ViewReport>());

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
    const reported = [...runningReportsOf(services)].flatMap(report => [report.channelId, report.previousChannelId]);
    const before = new Map(readingsOf(services));
    const wasRead = (id: string) => readingsOf(services).get(id) !== before.get(id);
    return () => [...reported, ...[...readingsOf(services).keys()].filter(wasRead)];
}

/** Waits until the running reports about views of a channel have reached the server, so that it counts correctly. */
export async function waitForViewReports(services: Services, id: string): Promise<void> {
    const reports = [...runningReportsOf(services)].filter(
        ({channelId, previousChannelId}) => channelId === id || previousChannelId === id,
    );
    await Promise.all(reports.map(({done}) => done));
}
