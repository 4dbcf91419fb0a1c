import {clearChannelNotifications} from '@/actions/notifications/clear_notifications';
import {handleFollowChanged} from '@/actions/threads/follow_thread';
import {
    getThread as fetchThread,
    getCountedThread,
    getCountingTeamId,
    handleThreadArrived,
} from '@/actions/threads/load_thread';
import {recountThreads, refreshThreadsOfAllTeams} from '@/actions/threads/load_threads';
import {handleAllMarkedRead, handleReadChanged, updateThreadLastViewedAt} from '@/actions/threads/read_thread';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {isPostSelected} from '@/store/selectors/posts/posts';
import {getThread} from '@/store/selectors/threads';
import {loadForEvent} from '../resync_state';
import type {EventActions, EventHandler} from './event_types';

export const handleThreadUpdated: EventHandler<'thread_updated'> = ({data, broadcast: {team_id: teamId = ''}}) => [
    handleThreadArrived(data.thread, teamId),
];

/** The user has read a thread or marked it as unread. Without `thread_id`, all threads of the team were read. */
export const handleThreadReadChanged: EventHandler<'thread_read_changed'> =
    ({data, broadcast}) =>
    (_dispatch, getState) => {
        const {thread_id: threadId, channel_id: channelId = '', timestamp: lastViewedAt} = data;
        if (!threadId) {
            // This also marks the stored threads of other teams as read, which may be wrong. So all threads are loaded
            // again, which also removes the notifications of read ones.
            return [handleAllMarkedRead(broadcast.team_id ?? ''), refreshThreadsOfAllTeams()];
        }
        const teamId = getCountingTeamId(getState(), channelId, broadcast.team_id);
        const thread = getThread(getState(), threadId);
        const actions: EventActions = data.unread_replies ? [] : [clearChannelNotifications(channelId, threadId)];
        // In the open thread, the new-messages line stays in its place.
        if (thread && !isPostSelected(getState(), threadId)) {
            actions.push(updateThreadLastViewedAt(threadId, lastViewedAt));
        }
        if (thread?.is_following) {
            actions.push(
                handleReadChanged(threadId, teamId, channelId, {
                    lastViewedAt,
                    prevUnreadMentions: thread.unread_mentions ?? 0,
                    newUnreadMentions: data.unread_mentions,
                    prevUnreadReplies: thread.unread_replies ?? 0,
                    newUnreadReplies: data.unread_replies,
                }),
            );
        }
        if (!getCountedThread(getState(), teamId, threadId)) {
            // The user follows the thread from now on, and it may be older than those that a recount loads.
            actions.push(async dispatch => {
                await dispatch(loadForEvent(fetchThread(getCurrentUserId(getState()), teamId, threadId, true)));
                await dispatch(recountThreads());
            });
        }
        return actions;
    };

/** The user has followed or unfollowed a thread. A followed thread is loaded with its unread counts. */
export const handleThreadFollowChanged: EventHandler<'thread_follow_changed'> =
    ({data: {thread_id: threadId, state: isFollowing}, broadcast}) =>
    (_dispatch, getState) => {
        const state = getState();
        const teamId = broadcast.team_id || getCurrentTeamId(state);
        return [
            handleFollowChanged(threadId, broadcast.team_id ?? '', isFollowing),
            // The server sends no unread counts for threads that the user doesn't follow.
            ...(isFollowing ? [loadForEvent(fetchThread(getCurrentUserId(state), teamId, threadId, true))] : []),
        ];
    };
