import {newestTime, oldestTime} from '@/model/posts/posts';
import {findPostBlock, getAllPosts, getRecentPostsChunkInChannel} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';

/* The store holds the posts of a channel in blocks without gaps. These find one block, if it is loaded. */

/** The block with the first post of the channel. */
export const getOldestPostsChunkInChannel = (state: GlobalState, channelId: string) =>
    findPostBlock(state, channelId, ({oldest}) => oldest);

/** The block with posts from before and after a time. */
export function getPostsChunkInChannelAroundTime(state: GlobalState, channelId: string, time: number) {
    const posts = getAllPosts(state);
    return findPostBlock(
        state,
        channelId,
        ({order}) => newestTime(posts, order) >= time && oldestTime(posts, order) <= time,
    );
}

/**
 * The block with the first post after a time, or the newest block if there is no such post. Missing if that post may
 * not be loaded yet.
 */
export function getUnreadPostsChunk(state: GlobalState, channelId: string, time: number) {
    const posts = getAllPosts(state);
    const recent = getRecentPostsChunkInChannel(state, channelId);
    if (recent && !(oldestTime(posts, recent.order) > time)) {
        return recent;
    }
    const oldest = getOldestPostsChunkInChannel(state, channelId);
    return oldest && oldestTime(posts, oldest.order) >= time
        ? oldest
        : getPostsChunkInChannelAroundTime(state, channelId, time);
}
