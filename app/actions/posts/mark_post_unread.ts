import {waitForViewReport} from '@/actions/channels/view_reports';
import {updateOptimistically} from '@/actions/optimistic_update';
import {runInQueue} from '@/actions/run_in_queue';
import {type AsyncAction, callServer, tellFailure} from '@/actions/server_call';
import {handleFollowChanged} from '@/actions/threads/follow_thread';
import {updateThreadLastViewedAt, updateThreadRead} from '@/actions/threads/read_thread';
import {isChannelMuted} from '@/model/channels/channels';
import type {ChannelUnreadRecord} from '@/model/channels/types';
import {type PostListLocation, PostListLocations} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import {perServices} from '@/services';
import {batchActions} from '@/store/actions';
import {getMyChannelMember, getTeamIdOfChannel} from '@/store/selectors/channels/channels';
import {isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getPost} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getThread} from '@/store/selectors/threads';
import type {UnreadPostData} from '@/store/slices/channels';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';

/** The last post that this device has marked as unread in each channel, if no other device has marked one since. */
export const markedHereOf = perServices('posts marked as unread here', () => new Map<string, PostRecord>());

/**
 * Returns the counts of a channel after a post was marked as unread, and the changes of its team's unread counts. As in a
 * membership, `msgCount` counts the posts that are read. The changes are 0 if no membership is stored.
 */
export function getUnreadPostData(unread: ChannelUnreadRecord, state: GlobalState): UnreadPostData {
    const member = getMyChannelMember(state, unread.channel_id);
    const stored = {...unread, ...member};
    // The counts of a team include only the mentions of a muted channel.
    const posts = isChannelMuted(member) ? unread : stored;
    return {
        teamId: unread.team_id,
        channelId: unread.channel_id,
        msgCount: unread.msg_count,
        mentionCount: unread.mention_count,
        msgCountRoot: unread.msg_count_root,
        mentionCountRoot: unread.mention_count_root,
        lastViewedAt: unread.last_viewed_at,
        // A channel counts read posts, a team unread ones. Both count unread mentions.
        deltaMsgs: posts.msg_count - unread.msg_count,
        deltaMsgsRoot: posts.msg_count_root - unread.msg_count_root,
        deltaMentions: unread.mention_count - stored.mention_count,
        deltaMentionsRoot: unread.mention_count_root - stored.mention_count_root,
    };
}

/** Marks a post and all later ones in its thread as unread. This also follows the thread. */
const setUnreadInThread =
    (userId: string, post: PostRecord): AsyncAction =>
    (dispatch, getState) => {
        const state = getState();
        const threadId = post.root_id || post.id;
        // The root post may not be stored, for example if a search has found the reply.
        const teamId = getTeamIdOfChannel(state, post.channel_id);
        const change = (following: boolean, viewedAt: number) =>
            batchActions([
                handleFollowChanged(threadId, teamId, following),
                updateThreadLastViewedAt(threadId, viewedAt),
            ]);
        const wasFollowing = Boolean(getThread(state, threadId, true)?.is_following);
        const wasViewedAt = state.views.threads.lastViewedAt[threadId] ?? 0;
        return dispatch(
            updateOptimistically(
                change(true, post.create_at),
                updateThreadRead(userId, threadId, post.create_at, teamId),
                () => undo => undo(change(wasFollowing, wasViewedAt)),
            ),
        );
    };

/**
 * Marks a post and all later ones in its channel as unread. The channel counts as marked from the start: a message that
 * arrives meanwhile, or leaving the channel, would otherwise mark it as read again.
 */
export const setUnreadInChannel =
    (userId: string, post: PostRecord): AsyncAction<UnreadPostData> =>
    async (dispatch, getState, services) => {
        const {id, channel_id: channelId} = post;
        markedHereOf(services).set(channelId, post);
        const {data: unread, error} = await dispatch(
            updateOptimistically(
                {type: 'ADD_MANUALLY_UNREAD', data: {channelId}},
                // A message or view that reaches the server later would mark the post as read again.
                runInQueue(`posts in ${channelId}`, async () => {
                    await waitForViewReport(services, channelId);
                    return dispatch(callServer(client => client.markPostAsUnread(userId, id)));
                }),
                before => undo =>
                    isManuallyUnread(before, channelId) || undo({type: 'REMOVE_MANUALLY_UNREAD', data: {channelId}}),
            ),
        );
        if (!unread) {
            return {error};
        }
        const data = getUnreadPostData(unread, getState());
        dispatch({type: 'POST_UNREAD_SUCCESS', data});
        return {data};
    };

/** Neither data nor an error if the store lacks the post. */
type MarkResult = {data?: UnreadPostData | true; error?: unknown};

/**
 * Marks a post and all later ones in its channel as unread. With collapsed threads, a reply or a post in an open thread
 * is marked in its thread instead, which the user then follows. Shows an alert if that fails. Does nothing if the store
 * lacks the post, as for an item that combines several posts.
 */
export const setUnreadPost =
    (userId: string, postId: string, location?: PostListLocation): Thunk<Promise<MarkResult>> =>
    async (dispatch, getState) => {
        const post = getPost(getState(), postId);
        if (!post) {
            return {};
        }
        const isInThread =
            Boolean(post.root_id) ||
            location === PostListLocations.THREAD ||
            location === PostListLocations.GLOBAL_THREADS;
        const setUnread: AsyncAction<UnreadPostData | true> =
            isInThread && isCollapsedThreadsEnabled(getState())
                ? setUnreadInThread(userId, post)
                : setUnreadInChannel(userId, post);
        return dispatch(tellFailure(setUnread, 'mobile.post_info.mark_unread'));
    };
