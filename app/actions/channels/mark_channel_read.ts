import {type AsyncAction, callServer, withRetry} from '@/actions/server_call';
import {untilAnswered} from '@/actions/until_answered';
import type {Client} from '@/client/client';
import {findChannels} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {getMsgCountInChannel} from '@/model/channels/unread_counts';
import {perServices, type Services} from '@/services';
import {type Action, batchActions} from '@/store/actions';
import {getMyChannelWithMember} from '@/store/selectors/channels/channel_lists';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {channelRead} from './update_unread_counts';

/** A running request that tells the server which channel the user views, and which one they came from. */
interface ViewReport {
    channelId: string;
    previousChannelId: string;
    /** The user has read more since the request was sent. */
    isOutdated: boolean;
    done: Promise<void>;
}

const runningReportsOf = perServices(() => new Set<ViewReport>());

/** The number of times that each channel was read, on this device or another. */
const readingsOf = perServices(() => new Map<string, number>());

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

/** A later report would also mark posts as read that have arrived since. */
const MAX_REPORT_DELAY_MS = 30_000;

const hasNewPosts = async (client: Client, seen: ChannelRecord[]): Promise<boolean> => {
    const channels = await Promise.all(seen.map(({id}) => client.getChannel(id)));
    return channels.some(({total_msg_count}, index) => total_msg_count > (seen[index]?.total_msg_count ?? 0));
};

/** Tells the server that the user has viewed the channels. Retries, but not once there are new posts in them. */
const sendView =
    (channelId: string, previousChannelId: string): AsyncAction<unknown> =>
    (dispatch, getState, {client}) => {
        const seen = findChannels(getAllChannels(getState()), [channelId, previousChannelId]);
        const viewedAt = client.now();
        const call = callServer(
            async () =>
                (client.now() - viewedAt > MAX_REPORT_DELAY_MS && (await hasNewPosts(client, seen))) ||
                client.viewMyChannel(channelId, previousChannelId),
            {report: false},
        );
        return dispatch(
            withRetry(
                call,
                untilAnswered(() => !isManuallyUnread(getState(), channelId)),
            ),
        );
    };

/** Reports the channel as viewed. Views during a running request are merged into one follow-up request. */
const reportView =
    (channelId: string, previousChannelId: string): Thunk =>
    (dispatch, getState, services) => {
        const reports = runningReportsOf(services);
        const running = [...reports].find(report => report.channelId === channelId);
        if (running && !previousChannelId) {
            running.isOutdated = true;
            return;
        }
        const send = async () => {
            let previousId = previousChannelId;
            do {
                report.isOutdated = false;
                dispatch(recordReading(channelId));
                dispatch(recordReading(previousId));
                await dispatch(sendView(channelId, previousId));
                // The user no longer sees new posts there.
                previousId = '';
            } while (report.isOutdated && !isManuallyUnread(getState(), channelId));
            reports.delete(report);
        };
        const report: ViewReport = {channelId, previousChannelId, isOutdated: false, done: Promise.resolve()};
        reports.add(report);
        report.done = send();
    };

/**
 * Returns the id of the previous channel if leaving it marks it as read. Returns "" if the user has marked it as
 * unread, or if it is the same channel.
 */
export const getReadPreviousChannel = (state: GlobalState, channelId: string, previousChannelId: string): string =>
    previousChannelId === channelId || isManuallyUnread(state, previousChannelId) ? '' : previousChannelId;

/**
 * Returns the actions that mark a channel as viewed and read, and the previous one too unless the user has marked it as
 * unread. They also store the number of unread posts for the button that leads to these. Reports the view to the server
 * without waiting, unless `markOnServer` is false.
 */
export const markAsViewedAndReadBatch =
    (channelId: string, previousChannelId = '', markOnServer = true): Thunk<Action[]> =>
    (dispatch, getState) => {
        const state = getState();
        const previousId = getReadPreviousChannel(state, channelId, previousChannelId);
        if (markOnServer) {
            dispatch(reportView(channelId, previousId));
        }
        const mine = getMyChannelWithMember(state, channelId);
        const count = mine && getMsgCountInChannel(isCollapsedThreadsEnabled(state), mine.channel, mine.member);
        return [
            // Each new post marks the open channel as read. The count stays, as older posts may not have been in view.
            ...(count ? [{type: 'SET_UNREAD_MSG_COUNT', data: {channelId, count}} as const] : []),
            ...channelRead(state, channelId),
            ...channelRead(state, previousId),
        ];
    };

/** Marks a channel as viewed and read. The arguments are those of `markAsViewedAndReadBatch`. */
export const markChannelViewedAndRead =
    (channelId: string, previousChannelId?: string, markOnServer?: boolean): AsyncAction =>
    async dispatch => {
        const actions = dispatch(markAsViewedAndReadBatch(channelId, previousChannelId, markOnServer));
        dispatch(batchActions(actions, 'BATCH_MARK_CHANNEL_VIEWED_AND_READ'));
        return {data: true};
    };

export const markChannelAsRead = markChannelViewedAndRead;

/**
 * Marks the current channel as viewed and read, unless the user has marked it as unread or is looking at the threads
 * screen in front of it.
 */
export const markChannelViewedAndReadOnReconnect =
    (channelId: string): Thunk =>
    (dispatch, getState) => {
        if (!isManuallyUnread(getState(), channelId) && !getViewingGlobalThreads(getState())) {
            dispatch(markChannelViewedAndRead(channelId));
        }
    };
