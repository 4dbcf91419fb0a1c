import {type AsyncAction, callServer} from '@/actions/server_call';
import {handleFollowChanged, updateThreadLastViewedAt, updateThreadRead} from '@/actions/threads/threads';
import {applyAndUndo} from '@/actions/undo';
import {isChannelMuted} from '@/model/channels/channels';
import type {ChannelUnreadRecord} from '@/model/channels/types';
import {type PostListLocation, PostListLocations} from '@/model/posts/constants';
import {isCombinedUserActivityPost} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {batchActions} from '@/store/actions';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getPost} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getThread, getThreadTeamId} from '@/store/selectors/threads';
import type {PostUnreadData} from '@/store/slices/channels';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';

/** What marking a post unread changes. Of a membership that the store lacks, no change can be told. */
export function getUnreadPostData(unread: ChannelUnreadRecord, state: GlobalState): PostUnreadData {
    const member = getMyChannelMember(state, unread.channel_id);
    const stored = {...unread, ...member};
    // Of a muted channel, the team counts mentions alone.
    const posts = isChannelMuted(member) ? unread : stored;
    return {
        teamId: unread.team_id,
        channelId: unread.channel_id,
        msgCount: unread.msg_count,
        mentionCount: unread.mention_count,
        msgCountRoot: unread.msg_count_root,
        mentionCountRoot: unread.mention_count_root,
        lastViewedAt: unread.last_viewed_at,
        // A channel counts what was read, a team what was not; mentions are unread ones in both.
        deltaMsgs: posts.msg_count - unread.msg_count,
        deltaMsgsRoot: posts.msg_count_root - unread.msg_count_root,
        deltaMentions: unread.mention_count - stored.mention_count,
        deltaMentionsRoot: unread.mention_count_root - stored.mention_count_root,
    };
}

/** Marks a post and all that follow it in its thread as unread, which only followers can do. */
const setUnreadInThread =
    (userId: string, post: PostRecord): AsyncAction =>
    (dispatch, getState) => {
        const state = getState();
        const threadId = post.root_id || post.id;
        const teamId = getThreadTeamId(state, threadId);
        const change = (following: boolean, viewedAt: number) =>
            batchActions([
                handleFollowChanged(threadId, teamId, following),
                updateThreadLastViewedAt(threadId, viewedAt),
            ]);
        const wasFollowing = Boolean(getThread(state, threadId, true)?.is_following);
        const wasViewedAt = state.views.threads.lastViewedAt[threadId] ?? 0;
        return dispatch(
            applyAndUndo(
                change(true, post.create_at),
                updateThreadRead(userId, threadId, post.create_at),
                () => undo => undo(change(wasFollowing, wasViewedAt)),
            ),
        );
    };

/** Nothing for an entry of the post list that stands for several posts. */
type MarkResult = {data?: PostUnreadData | true; error?: unknown};

/** Marks a post and all that follow it as unread, in its channel or in the view of threads where the user did it. */
export const setUnreadPost =
    (userId: string, postId: string, location?: PostListLocation): Thunk<Promise<MarkResult>> =>
    async (dispatch, getState) => {
        if (isCombinedUserActivityPost(postId)) {
            return {};
        }
        const post = getPost(getState(), postId);
        const isInThread = location === PostListLocations.THREAD || location === PostListLocations.GLOBAL_THREADS;
        if (post && isInThread && isCollapsedThreadsEnabled(getState())) {
            return dispatch(setUnreadInThread(userId, post));
        }
        const {data: unread, error} = await dispatch(callServer(client => client.markPostAsUnread(userId, postId)));
        if (!unread) {
            return {error};
        }
        const data = getUnreadPostData(unread, getState());
        dispatch({type: 'POST_UNREAD_SUCCESS', data});
        return {data};
    };
