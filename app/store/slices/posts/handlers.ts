import type {PostRecord} from '@/model/posts/types';
import type {ChannelRemoval} from '../channels';

/* Groups of actions that a reducer handles in the same way. */

type OnePost = {data: PostRecord};
type ManyPosts = {data: {posts?: Record<string, PostRecord> | PostRecord[]}};

/** Creates the handlers for all actions that bring posts. Each calls `take` with the posts. */
export function onReceivedPosts<S, Context extends unknown[]>(
    take: (state: S, posts: PostRecord[], ...context: Context) => S,
) {
    const takeOne = (state: S, {data}: OnePost, ...context: Context) => take(state, [data], ...context);
    return {
        RECEIVED_NEW_POST: takeOne,
        RECEIVED_NEW_POSTS: (state: S, {data}: {data: PostRecord[]}, ...context: Context) =>
            take(state, data, ...context),
        RECEIVED_POST: takeOne,
        RECEIVED_POSTS: (state: S, {data}: ManyPosts, ...context: Context) =>
            take(state, Object.values(data.posts ?? {}), ...context),
    };
}

/**
 * Creates the handlers for all actions that remove a channel. Each calls `forget` with its id, unless the channel is
 * archived and the user may still read it.
 */
export function onChannelRemoved<S, Context extends unknown[]>(
    forget: (state: S, channelId: string, ...context: Context) => S,
) {
    const handle = (state: S, {data}: {data: ChannelRemoval}, ...context: Context) =>
        data.viewArchivedChannels ? state : forget(state, data.id, ...context);
    return {RECEIVED_CHANNEL_DELETED: handle, DELETE_CHANNEL_SUCCESS: handle, LEAVE_CHANNEL: handle};
}
