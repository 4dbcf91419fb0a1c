import {findPosts, getLastCreateAt, isPostEphemeral, isPostPendingOrFailed} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {getAllPosts, getPost} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';

/** The time since which the store may lack what happened in a channel of which it knows some posts. */
export function getChannelSinceValue(state: GlobalState, channelId: string, postIds: string[]): number {
    const fetchedAt = state.views.channel.lastGetPosts[channelId];
    if (fetchedAt && fetchedAt < state.websocket.lastConnectAt) {
        return fetchedAt;
    }
    // What the server has told since then, it told in order. The user's own posts and those of this device go before.
    const told = findPosts(getAllPosts(state), postIds).filter(
        post => post.user_id !== getCurrentUserId(state) && !isPostPendingOrFailed(post) && !isPostEphemeral(post),
    );
    return getLastCreateAt(told) || (fetchedAt ?? 0);
}

/** An event that comes after an answer that should have known its post: the post may be gone, so the answer counts less. */
export function recordsOfLatePost(state: GlobalState, {id, channel_id: channelId, create_at}: PostRecord): Action[] {
    const isLate = create_at <= (state.views.channel.lastGetPosts[channelId] ?? 0) && !getPost(state, id);
    return isLate ? [{type: 'RECEIVED_POSTS_FOR_CHANNEL_AT_TIME', channelId, time: create_at - 1}] : [];
}
