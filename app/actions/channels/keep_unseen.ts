import {clearChannelNotifications} from '@/actions/notifications/clear_notifications';
import {runInQueue} from '@/actions/run_in_queue';
import {callServer, withRetry} from '@/actions/server_call';
import {untilAnswered} from '@/actions/until_answered';
import type {Client} from '@/client/client';
import type {ChannelMemberRecord} from '@/model/channels/types';
import {perServices} from '@/services';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {countUnseen} from '@/store/selectors/channels/unread_counts';
import {getCurrentUserId} from '@/store/selectors/current';
import {isUnreadSince} from '@/store/selectors/posts/posts';
import type {Thunk} from '@/store/store';
import {newMessagesLineRemoved} from './channel_view';
import {getChannelAndMyMember} from './load_channel';
import {isChannelInView} from './opened_channel';
import {getMarkedReadAt, readRequestsOf} from './view_reports';

/*
 * When a message or a report of this device reaches the server, the server counts the whole channel as read. But the user may
 * have left the channel or scrolled up meanwhile, and not have seen its last posts. The store knows until when the user has
 * seen the channel. After each such request, `keepUnseen` compares that with the server, and marks the rest as unread again.
 */

/**
 * By channel: the view time in the event that follows when `keepUnseen` marks posts as unread. It tells this event from a mark
 * by the user.
 */
export const restoredViewsOf = perServices('restored views', () => new Map<string, number>());

/**
 * Loads the unread counts of a channel from the server. If the user has read it on another device, also removes the line above
 * its new messages, and its notifications.
 */
const loadReadState =
    (channelId: string): Thunk<Promise<void>> =>
    async (dispatch, getState, services) => {
        readRequestsOf(services).delete(channelId);
        const isUnread = () => countUnseen(getState(), channelId).messages > 0;
        await dispatch(withRetry(getChannelAndMyMember(channelId), untilAnswered(isUnread)));
        const isReadHere = getMarkedReadAt(services, channelId) > 0;
        if (!isUnread() && !isReadHere) {
            dispatch(newMessagesLineRemoved(channelId));
            dispatch(clearChannelNotifications(channelId));
        }
    };

/**
 * Call this when the user stops reading a channel, and when posts arrive late. Marks what they have not seen as unread again,
 * unless they have read it on another device. Calls for the same channel run one after another.
 */
export const keepUnseen = (channelId: string): Thunk<Promise<void>> =>
    runInQueue(`unseen posts in ${channelId}`, async (dispatch, getState, services) => {
        const markedReadAt = getMarkedReadAt(services, channelId);
        const seenUntil = getMyChannelMember(getState(), channelId)?.last_viewed_at;
        const isNeeded = () =>
            markedReadAt === getMarkedReadAt(services, channelId) &&
            seenUntil === getMyChannelMember(getState(), channelId)?.last_viewed_at &&
            countUnseen(getState(), channelId).messages > 0 &&
            !dispatch(isChannelInView(channelId));
        // The end of a running request calls this again.
        const isRunning = markedReadAt === Number.POSITIVE_INFINITY;
        if (!markedReadAt || isRunning || !seenUntil || !isNeeded()) {
            return;
        }
        const isReadByThisDevice = ({last_viewed_at: viewedAt}: ChannelMemberRecord) =>
            seenUntil < viewedAt && viewedAt <= markedReadAt;
        const request = callServer(
            async client => {
                if (!isReadByThisDevice(await client.getMyChannelMember(channelId))) {
                    return [];
                }
                const {posts} = await client.getPostsSince(channelId, seenUntil);
                // The posts can take long. Meanwhile, the user may have read them on another device.
                const member = await client.getMyChannelMember(channelId);
                return isReadByThisDevice(member)
                    ? Object.values(posts).filter(({create_at}) => create_at <= member.last_viewed_at)
                    : [];
            },
            {report: false},
        );
        const {data: readPosts} = await dispatch(withRetry(request, untilAnswered(isNeeded)));
        if (!readPosts || !isNeeded()) {
            return;
        }
        const state = getState();
        const [first] = readPosts
            .filter(post => isUnreadSince(state, post, seenUntil))
            .sort((a, b) => a.create_at - b.create_at);
        if (first) {
            restoredViewsOf(services).set(channelId, first.create_at - 1);
            const markUnread = (client: Client) => client.markPostAsUnread(getCurrentUserId(state), first.id);
            await dispatch(withRetry(callServer(markUnread, {report: false}), untilAnswered(isNeeded)));
        } else {
            // The server is right, and the counts in the store may be outdated. There is no `await`, because an outage would
            // then block later calls.
            dispatch(loadReadState(channelId));
        }
    });

/** Call this before a request that makes the server count a channel as read, and the returned function after it. */
export const watchReadRequest =
    (channelId: string): Thunk<() => void> =>
    (dispatch, _getState, services) => {
        const all = readRequestsOf(services);
        const requests = all.get(channelId) ?? {running: 0, lastEndedAt: 0};
        all.set(channelId, requests);
        requests.running++;
        return () => {
            requests.running--;
            // Also after an error: the request may have arrived, and only its answer was lost.
            requests.lastEndedAt = services.client.getLatestTime(services.client.now());
            dispatch(keepUnseen(channelId));
        };
    };
