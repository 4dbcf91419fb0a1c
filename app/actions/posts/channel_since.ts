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

/** Events that come after an answer that should have known their posts: these may be gone, so the answer counts less. */
export function recordsOfLatePosts(state: GlobalState, channelId: string, told: PostRecord[]): Action[] {
    const fetchedAt = state.views.channel.lastGetPosts[channelId] ?? 0;
    const late = told.filter(({id, create_at}) => create_at <= fetchedAt && !getPost(state, id));
    const time = Math.min(...late.map(({create_at}) => create_at)) - 1;
    return late.length ? [{type: 'RECEIVED_POSTS_FOR_CHANNEL_AT_TIME', channelId, time}] : [];
}
