import {currentAppState} from '@platform/app_state';
import {runInQueue} from '@/actions/run_in_queue';
import {callServer, withRetry} from '@/actions/server_call';
import {isOwnMessage, shouldIgnorePost} from '@/model/posts/posts';
import {perServices} from '@/services';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {countUnseen} from '@/store/selectors/channels/unread_counts';
import {getCurrentUserId} from '@/store/selectors/current';
import {isReadInThread} from '@/store/selectors/posts/posts';
import {getVisibleChannelId} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {getChannelAndMyMember} from './load_channel';
import {readUntilOf, waitForViewReport} from './view_reports';

/*
 * When a message or a report of this device reaches the server, it counts the whole channel as read. The user may not have
 * seen the last posts. This file keeps these unread.
 */

/** The channels in which this device marks posts as unread, until the event about it arrives. */
export const restoredOf = perServices('restored channels', () => new Set<string>());

/** Whether the user has left the channel or the app, or another screen covers it. */
const isAway = (state: GlobalState, channelId: string): boolean =>
    channelId !== getVisibleChannelId(state) || currentAppState() !== 'active';

/**
 * Call this when the user leaves a channel, when the server has counted it as read, and when posts arrive late. Marks what
 * the user has not seen as unread again, unless they have read it on another device.
 */
export const keepUnseen =
    (channelId: string): Thunk<Promise<void>> =>
    async (dispatch, getState, services) => {
        const before = getState();
        const readUntil = readUntilOf(services).get(channelId) ?? 0;
        const seenUntil = getMyChannelMember(before, channelId)?.last_viewed_at ?? 0;
        const isRunning = readUntil === Number.POSITIVE_INFINITY;
        const {messages: unseen} = countUnseen(before, channelId);
        if (!readUntil || isRunning || !seenUntil || !unseen || !isAway(before, channelId)) {
            return;
        }
        const request = callServer(
            async client => ({
                list: await client.getPostsSince(channelId, seenUntil),
                member: await client.getMyChannelMember(channelId),
            }),
            {report: false},
        );
        const {data} = await dispatch(withRetry(request));
        const state = getState();
        if (!data || !isAway(state, channelId)) {
            return;
        }
        const userId = getCurrentUserId(state);
        const [first] = Object.values(data.list.posts)
            .filter(post => post.create_at > seenUntil && !post.delete_at && !isReadInThread(state, post))
            .filter(post => !isOwnMessage(userId, post) && !shouldIgnorePost(post))
            .sort((a, b) => a.create_at - b.create_at);
        const {last_viewed_at: viewedAt} = data.member;
        if (!first || first.create_at > viewedAt || viewedAt > readUntil) {
            // The server is right. Its counts are loaded again, as an event may have changed them since.
            readUntilOf(services).delete(channelId);
            await dispatch(withRetry(getChannelAndMyMember(channelId)));
            return;
        }
        restoredOf(services).add(channelId);
        await waitForViewReport(services, channelId);
        // The event "post_unread" stores the new counts, here and on other devices.
        const markUnread = callServer(client => client.markPostAsUnread(userId, first.id), {report: false});
        const {error} = await dispatch(runInQueue(`posts in ${channelId}`, withRetry(markUnread)));
        if (error) {
            restoredOf(services).delete(channelId);
        }
    };

/**
 * Call this before a request that makes the server count a channel as read. Call the returned function when the request has
 * ended: `hasArrived` tells whether the server has received it.
 */
export const watchReadRequest =
    (channelId: string): Thunk<(hasArrived: boolean) => void> =>
    (dispatch, _getState, services) => {
        const {client} = services;
        const before = readUntilOf(services).get(channelId) ?? 0;
        readUntilOf(services).set(channelId, Number.POSITIVE_INFINITY);
        return hasArrived => {
            readUntilOf(services).set(channelId, hasArrived ? client.getLatestTime(client.now()) : before);
            dispatch(keepUnseen(channelId));
        };
    };
