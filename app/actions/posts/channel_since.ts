import {findPosts, getLastCreateAt, isPostEphemeral, isPostPendingOrFailed} from '@/model/posts/posts';
import {getCurrentUserId} from '@/store/selectors/current';
import {getAllPosts} from '@/store/selectors/posts/posts';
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
