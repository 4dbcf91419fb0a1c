/*
 * Picks one of a channel's stored runs of posts by comparing times.
 */
import {newestTime, oldestTime} from '@/model/posts/posts';
import type {GlobalState} from '@/store/state';
import {findBlock, getAllPosts, getRecentPostsChunkInChannel} from './posts';

export const getOldestPostsChunkInChannel = (state: GlobalState, channelId: string) =>
    findBlock(state, channelId, ({oldest}) => oldest);

/**
 * Both bounds are inclusive, so a run whose newest or oldest post has exactly this time matches.
 */
export function getPostsChunkInChannelAroundTime(state: GlobalState, channelId: string, time: number) {
    const posts = getAllPosts(state);
    return findBlock(
        state,
        channelId,
        ({order}) => newestTime(posts, order) >= time && oldestTime(posts, order) <= time,
    );
}

/** The run of posts in which those begin that were written since the given time. */
export function getUnreadPostsChunk(state: GlobalState, channelId: string, time: number) {
    const posts = getAllPosts(state);
    const recent = getRecentPostsChunkInChannel(state, channelId);
    // Negated so that an oldest time of undefined or NaN also picks the recent run.
    if (recent && !(oldestTime(posts, recent.order) > time)) {
        return recent;
    }
    const oldest = getOldestPostsChunkInChannel(state, channelId);
    // If the recent run starts at 100 and the oldest at 50, time 40 gives the oldest, and time 60
    // a run around 60.
    return oldest && oldestTime(posts, oldest.order) >= time
        ? oldest
        : getPostsChunkInChannelAroundTime(state, channelId, time);
}
