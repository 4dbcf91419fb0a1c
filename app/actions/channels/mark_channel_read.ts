import {type AsyncAction, callServer, withRetry} from '@/actions/server_call';
import {untilAnswered} from '@/actions/until_answered';
import {getMsgCountInChannel} from '@/model/channels/channels';
import {perServices, type Services} from '@/services';
import {type Action, batchActions} from '@/store/actions';
import {isManuallyUnread} from '@/store/selectors/channels/unreads';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {Thunk} from '@/store/store';
import {findMyChannel, readRecords} from './reading_records';

/** What the server is being told: that the user sees one channel, and has left another. */
interface View {
    channelId: string;
    left: string;
    /** The user has seen more since. */
    isOutdated: boolean;
    told: Promise<void>;
}

const viewsOf = perServices(() => new Set<View>());

/** How often each channel was read, here or on another device. */
const readingsOf = perServices(() => new Map<string, number>());

export const noteReading =
    (channelId: string): Thunk =>
    (_dispatch, _getState, services) => {
        const readings = readingsOf(services);
        readings.set(channelId, (readings.get(channelId) ?? 0) + 1);
    };

/** Gives the channels of which an answer to what is asked now may not know how far the user has read. */
export function watchReadings(services: Services): () => string[] {
    const beingRead = [...viewsOf(services)].flatMap(({channelId, left}) => [channelId, left]);
    const before = new Map(readingsOf(services));
    const isNew = (id: string) => readingsOf(services).get(id) !== before.get(id);
    return () => [...beingRead, ...[...readingsOf(services).keys()].filter(isNew)];
}

/** Waits until the server knows how far the user has read a channel. */
export async function whenReadingIsTold(services: Services, id: string): Promise<void> {
    const views = [...viewsOf(services)].filter(({channelId, left}) => channelId === id || left === id);
    await Promise.all(views.map(({told}) => told));
}

/** What the user sees while the server is being told, it is told in one go afterwards. */
const tellServer =
    (channelId: string, left = ''): Thunk =>
    (dispatch, getState, services) => {
        const views = viewsOf(services);
        const running = [...views].find(view => view.channelId === channelId);
        if (running && !left) {
            running.isOutdated = true;
            return;
        }
        const isStillSo = () => !isManuallyUnread(getState(), channelId);
        const tell = async () => {
            do {
                view.isOutdated = false;
                dispatch(noteReading(channelId));
                dispatch(noteReading(left));
                await dispatch(
                    withRetry(
                        callServer(client => client.viewMyChannel(channelId, left), {report: false}),
                        untilAnswered(isStillSo),
                    ),
                );
            } while (view.isOutdated && isStillSo());
            views.delete(view);
        };
        const view: View = {channelId, left, isOutdated: false, told: Promise.resolve()};
        views.add(view);
        view.told = tell();
    };

/**
 * What the store learns when the user comes to a channel from another. Unless it knows already, the server is told, and
 * nobody waits for it. A channel that the user marked as unread stays so when it is left.
 */
export const markAsViewedAndReadBatch =
    (channelId: string, previousChannelId = '', markOnServer = true): Thunk<Action[]> =>
    (dispatch, getState) => {
        const state = getState();
        const left = isManuallyUnread(state, previousChannelId) ? '' : previousChannelId;
        if (markOnServer) {
            dispatch(tellServer(channelId, left));
        }
        const mine = findMyChannel(state, channelId);
        const count = mine && getMsgCountInChannel(isCollapsedThreadsEnabled(state), mine.channel, mine.member);
        return [
            ...(count === undefined ? [] : [{type: 'SET_UNREAD_MSG_COUNT', data: {channelId, count}} as const]),
            ...readRecords(state, channelId),
            ...readRecords(state, left),
        ];
    };

export const markChannelViewedAndRead =
    (channelId: string, previousChannelId?: string, markOnServer?: boolean): AsyncAction =>
    async dispatch => {
        const actions = dispatch(markAsViewedAndReadBatch(channelId, previousChannelId, markOnServer));
        dispatch(batchActions(actions, 'BATCH_MARK_CHANNEL_VIEWED_AND_READ'));
        return {data: true};
    };

export const markChannelViewedAndReadOnReconnect =
    (channelId: string): Thunk =>
    (dispatch, getState) => {
        if (!isManuallyUnread(getState(), channelId)) {
            dispatch(markChannelViewedAndRead(channelId));
        }
    };
