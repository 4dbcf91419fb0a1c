import type {ChannelRecord, CountedPost, Tally} from '@/model/channels/types';
import type {PostRecord} from '@/model/posts/types';
import type {ChannelsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {put} from '@/utils/records';
import {slice} from '../../slice';

/** No answer is so old that it knows none of the last hundred posts. */
const MOST = 100;

export const tallyOf = (state: ChannelsState | undefined, channelId: string): Tally =>
    state?.tallies[channelId] ?? {until: state?.channels[channelId]?.last_post_at ?? 0, recent: []};

/** The known ones stand in the order of their times. */
function without(known: CountedPost[], posts: CountedPost[]): CountedPost[] {
    const last = known.at(-1)?.time ?? 0;
    return posts.filter(({id, time}) => time > last || !known.some(post => post.id === id));
}

/** A post is told more than once: by its event, by the answer to whoever sends it, and in the server's own counts. */
export function uncounted(state: ChannelsState | undefined, channelId: string, posts: CountedPost[]): CountedPost[] {
    const {until, recent} = tallyOf(state, channelId);
    return without(recent, toldSince(posts, until));
}

/** Whether the server's counts came before the first word of the post. Nobody knows how much of it they had. */
export function isOvertaken(state: ChannelsState, {id, channel_id, create_at}: PostRecord): boolean {
    const {until, recent} = tallyOf(state, channel_id);
    return create_at <= until && !recent.some(post => post.id === id);
}

/** The posts after a time of the server's. */
export const toldSince = (posts: CountedPost[], time: number): CountedPost[] => posts.filter(post => post.time > time);

export const rootsOf = (posts: CountedPost[]): CountedPost[] => posts.filter(({isRoot}) => isRoot);

export const mentionsIn = (posts: CountedPost[]): CountedPost[] => posts.filter(({mentionsUser}) => mentionsUser);

/** What the server says of a channel, with the posts that came after it. An older answer leaves the counts alone. */
export function recount(state: ChannelsState | undefined, received: ChannelRecord): ChannelRecord {
    const stored = state?.channels[received.id];
    if (!stored) {
        return received;
    }
    const tally = tallyOf(state, received.id);
    const {total_msg_count, total_msg_count_root, last_post_at} = received;
    if (last_post_at < tally.until) {
        const {total_msg_count, total_msg_count_root, last_post_at} = stored;
        return {...received, total_msg_count, total_msg_count_root, last_post_at};
    }
    const later = toldSince(tally.recent, last_post_at);
    return {
        ...received,
        last_post_at: Math.max(stored.last_post_at, last_post_at),
        total_msg_count: total_msg_count + later.length,
        total_msg_count_root: total_msg_count_root + rootsOf(later).length,
    };
}

function settle(tallies: ById<Tally>, received: ChannelRecord[], before?: ChannelsState): ById<Tally> {
    return received.reduce((next, {id, last_post_at}) => {
        const tally = tallyOf(before, id);
        return last_post_at < tally.until || (next[id] && last_post_at === tally.until)
            ? next
            : put(next, id, {...tally, until: last_post_at});
    }, tallies);
}

/** Reads the channels as they were before the action. */
export const tallies = slice<ById<Tally>, [before?: ChannelsState]>(
    {},
    {
        RECEIVED_CHANNEL: (stored, {data}, before) => settle(stored, [data], before),
        RECEIVED_CHANNELS: (stored, {data}, before) => settle(stored, data, before),
        RECEIVED_ALL_CHANNELS: (stored, {data}, before) => settle(stored, data, before),
        RECEIVED_MY_CHANNELS_WITH_MEMBERS: (stored, {data}, before) => settle(stored, data.channels, before),
        POSTS_COUNTED: (stored, {data: {channelId, posts}}, before) => {
            const tally = tallyOf(before, channelId);
            const added = without(tally.recent, posts);
            if (!before?.channels[channelId] || !added.length) {
                return stored;
            }
            const recent = [...tally.recent, ...added].sort((a, b) => a.time - b.time);
            const forgotten = recent.slice(0, -MOST).at(-1)?.time ?? 0;
            return put(stored, channelId, {
                until: Math.max(tally.until, forgotten),
                recent: recent.slice(-MOST),
            });
        },
    },
);
