import type {ChannelRecord, CountedPost, CountedPosts} from '@/model/channels/types';
import type {PostRecord} from '@/model/posts/types';
import type {ChannelsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {merge, put} from '@/utils/records';
import {slice} from '../../slice';

/*
 * The server reports a new post several times: in an event, in the response to its sender, and in the post counts of
 * the channel. This slice remembers which posts are counted, so that none is counted twice.
 */

/** The number of counted posts to remember for each channel. No response is outdated by more than a hundred posts. */
const MAX_COUNTED_POSTS = 100;

/** Returns the posts that the channel's counts include: all up to a time, and the last ones that arrived one by one. */
export const getCountedPosts = (state: ChannelsState | undefined, channelId: string): CountedPosts =>
    state?.countedPosts[channelId] ?? {until: state?.channels[channelId]?.last_post_at ?? 0, recent: []};

export const filterNewerPosts = (posts: CountedPost[], time: number): CountedPost[] =>
    posts.filter(post => post.time > time);

export const filterRootPosts = (posts: CountedPost[]): CountedPost[] => posts.filter(({isRoot}) => isRoot);

export const filterMentions = (posts: CountedPost[]): CountedPost[] => posts.filter(({mentionsUser}) => mentionsUser);

/** Drops the posts that are in `known`, which is sorted by time. */
function withoutKnown(posts: CountedPost[], known: CountedPost[]): CountedPost[] {
    const last = known.at(-1)?.time ?? 0;
    return posts.filter(({id, time}) => time > last || !known.some(post => post.id === id));
}

/** The posts that the counts of the channel don't include yet. */
export function getUncountedPosts(
    state: ChannelsState | undefined,
    channelId: string,
    posts: CountedPost[],
): CountedPost[] {
    const {until, recent} = getCountedPosts(state, channelId);
    return withoutKnown(filterNewerPosts(posts, until), recent);
}

/**
 * Whether the server sent newer counts before it reported the post. They may or may not include it, so the counts
 * have to be fetched again.
 */
export function isCountUncertain(state: ChannelsState, {id, channel_id, create_at}: PostRecord): boolean {
    const {until, recent} = getCountedPosts(state, channel_id);
    return create_at <= until && !recent.some(post => post.id === id);
}

/** Adds newer posts to the counts of a received channel. Keeps the stored counts if the received ones are older. */
export function mergeCounts(state: ChannelsState | undefined, received: ChannelRecord): ChannelRecord {
    const stored = state?.channels[received.id];
    if (!stored) {
        return received;
    }
    const counted = getCountedPosts(state, received.id);
    const {total_msg_count, total_msg_count_root, last_post_at} = received;
    if (last_post_at < counted.until) {
        const {total_msg_count, total_msg_count_root, last_post_at} = stored;
        return {...received, total_msg_count, total_msg_count_root, last_post_at};
    }
    const newer = filterNewerPosts(counted.recent, last_post_at);
    return {
        ...received,
        last_post_at: Math.max(stored.last_post_at, last_post_at),
        total_msg_count: total_msg_count + newer.length,
        total_msg_count_root: total_msg_count_root + filterRootPosts(newer).length,
    };
}

type All = ById<CountedPosts>;

function receiveCounts(stored: All, received: ChannelRecord[], before?: ChannelsState): All {
    // Collected first, because copying the stored counts for each of thousands of channels takes seconds.
    const changes: All = {};
    for (const {id, last_post_at} of received) {
        const counted = getCountedPosts(before, id);
        if (last_post_at > counted.until || (!stored[id] && last_post_at === counted.until)) {
            changes[id] = {...counted, until: last_post_at};
        }
    }
    return merge(stored, changes);
}

/** The posts that the counts of each channel include. `before` is the state of all channels before the action. */
export const countedPosts = slice<All, [before?: ChannelsState]>(
    {},
    {
        RECEIVED_CHANNEL: (stored, {data}, before) => receiveCounts(stored, [data], before),
        RECEIVED_CHANNELS: (stored, {data}, before) => receiveCounts(stored, data, before),
        RECEIVED_ALL_CHANNELS: (stored, {data}, before) => receiveCounts(stored, data, before),
        RECEIVED_MY_CHANNELS_WITH_MEMBERS: (stored, {data}, before) => receiveCounts(stored, data.channels, before),
        POSTS_COUNTED: (stored, {data: {channelId, posts}}, before) => {
            const counted = getCountedPosts(before, channelId);
            const added = withoutKnown(posts, counted.recent);
            if (!before?.channels[channelId] || !added.length) {
                return stored;
            }
            const recent = [...counted.recent, ...added].sort((a, b) => a.time - b.time);
            const lastDropped = recent.slice(0, -MAX_COUNTED_POSTS).at(-1)?.time ?? 0;
            return put(stored, channelId, {
                until: Math.max(counted.until, lastDropped),
                recent: recent.slice(-MAX_COUNTED_POSTS),
            });
        },
    },
);
