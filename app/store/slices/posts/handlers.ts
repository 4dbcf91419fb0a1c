import type {PostRecord} from '@/model/posts/types';
import type {ChannelRemoval} from '../channels';

/* Actions that several reducers answer in one way. */

type OnePost = {data: PostRecord};
type ManyPosts = {data: {posts?: Record<string, PostRecord> | PostRecord[]}};

/** Posts come one by one or many at once; what they bring along is taken over alike. */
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

/** The user can no longer read the channel. An archived one may stay readable, with its posts. */
export function onChannelGone<S, Context extends unknown[]>(
    forget: (state: S, channelId: string, ...context: Context) => S,
) {
    const handle = (state: S, {data}: {data: ChannelRemoval}, ...context: Context) =>
        data.viewArchivedChannels ? state : forget(state, data.id, ...context);
    return {RECEIVED_CHANNEL_DELETED: handle, DELETE_CHANNEL_SUCCESS: handle, LEAVE_CHANNEL: handle};
}
