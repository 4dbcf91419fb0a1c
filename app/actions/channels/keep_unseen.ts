import {setUnreadInChannel} from '@/actions/posts/mark_post_unread';
import {callServer, withRetry} from '@/actions/server_call';
import {isOwnMessage, shouldIgnorePost} from '@/model/posts/posts';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {countUnseen} from '@/store/selectors/channels/unread_counts';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {isReadInThread} from '@/store/selectors/posts/posts';
import type {Thunk} from '@/store/store';
import {loadedTeamsOf} from './loaded_teams';
import {readUnseenUntilOf} from './view_reports';

/*
 * When a message or a report of this device reaches the server, it counts the whole channel as read. The user may not have
 * seen the last posts. This file keeps these unread.
 */

/** If the user has left the channel, marks as unread what others have written there after a time. */
const restoreUnread =
    (channelId: string, seenUntil: number): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const request = callServer(client => client.getPostsSince(channelId, seenUntil), {report: false});
        const {data} = await dispatch(withRetry(request));
        const state = getState();
        const userId = getCurrentUserId(state);
        const [first] = Object.values(data?.posts ?? {})
            .filter(post => post.create_at > seenUntil && !post.delete_at && !isReadInThread(state, post))
            .filter(post => !isOwnMessage(userId, post) && !shouldIgnorePost(post))
            .sort((a, b) => a.create_at - b.create_at);
        if (first && channelId !== getCurrentChannelId(state)) {
            await dispatch(setUnreadInChannel(userId, first));
        }
    };

/**
 * Call this before a request that makes the server count a channel as read, and the returned function after it, with whether
 * it has arrived. If the user has left the channel by then, what they have not seen there becomes unread again.
 */
export const watchReadRequest =
    (channelId: string): Thunk<(hasArrived: boolean) => void> =>
    (dispatch, getState, services) => {
        const {client} = services;
        const {websocket} = getState();
        // Whether events have reported all posts of the channel.
        const hadAllPosts = websocket.connected && loadedTeamsOf(services).has(getCurrentTeamId(getState()));
        const setReadUntil = (time: number) => hadAllPosts || readUnseenUntilOf(services).set(channelId, time);
        setReadUntil(Number.POSITIVE_INFINITY);
        return hasArrived => {
            setReadUntil(hasArrived ? client.getLatestTime(client.now()) : 0);
            const state = getState();
            const isLeft = channelId !== getCurrentChannelId(state);
            const isComplete = hadAllPosts && state.websocket === websocket;
            if (!hasArrived || !isLeft || (isComplete && !countUnseen(state, channelId).messages)) {
                return;
            }
            const seenUntil = getMyChannelMember(state, channelId)?.last_viewed_at;
            if (seenUntil) {
                dispatch(restoreUnread(channelId, seenUntil));
            }
        };
    };
