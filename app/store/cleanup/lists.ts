import {Posts} from '@/model/posts/constants';
import type {PostBlock, StoredPost} from '@/model/posts/types';
import type {StoredThread} from '@/model/threads';
import type {ThreadsState} from '@/store/state';
import type {Lookup} from '@/utils/immutable_map';
import type {ById} from '@/utils/records';
import {mapValues} from '@/utils/records';

/** The number of posts kept in a channel, and of threads kept in a team: one page of the server. */
const MAX_KEPT_PER_LIST = 60;

/** Returns the ids of the threads of all teams. */
export const getAllFromThreadsInTeam = (threadsInTeam: ById<string[]>): string[] => Object.values(threadsInTeam).flat();

/** Returns the ids of the posts of all channels. */
export function getAllFromPostsInChannel(postsInChannel: ById<PostBlock[]>): string[] {
    const ids: string[] = [];
    for (const blocks of Object.values(postsInChannel)) {
        for (const {order} of blocks) {
            ids.push(...order);
        }
    }
    return ids;
}

/** Drops threads that are in no team's list of threads. */
export function dropUnlistedThreads(threads: ById<StoredThread>, threadsInTeam: ById<string[]>): ById<StoredThread> {
    const listed = new Set(getAllFromThreadsInTeam(threadsInTeam));
    return Object.fromEntries(Object.entries(threads).filter(([id]) => listed.has(id)));
}

/** Keeps the newest threads of each team, and all threads of the current team. Drops threads without a root post. */
export function cleanUpThreadsInTeam(
    posts: Lookup<StoredPost>,
    threads: ById<StoredThread>,
    threadsInTeam: ById<string[]>,
    currentTeamId?: string,
): Pick<ThreadsState, 'threads' | 'threadsInTeam'> {
    const lastReply = (id: string) => threads[id]?.last_reply_at ?? 0;
    const hasPost = (id: string) => {
        const post = posts.get(id);
        return post !== undefined && post.state !== Posts.POST_DELETED;
    };
    const kept = mapValues(threadsInTeam, (ids, teamId) =>
        ids
            .filter(id => id in threads)
            .sort((a, b) => lastReply(b) - lastReply(a))
            .slice(0, teamId === currentTeamId ? undefined : MAX_KEPT_PER_LIST)
            .filter(hasPost),
    );
    return {threadsInTeam: kept, threads: dropUnlistedThreads(threads, kept)};
}

/** Shortens a block of posts. It no longer contains the channel's first post then. */
const keepNewestPosts = (block: PostBlock): PostBlock =>
    block.order.length > MAX_KEPT_PER_LIST
        ? {...block, order: block.order.slice(0, MAX_KEPT_PER_LIST), oldest: false}
        : block;

/** Ends a block at a listed post that isn't stored, for example because its record was damaged. It is loaded again. */
export function endAtMissingPost(block: PostBlock, posts: Lookup<StoredPost>): PostBlock {
    const end = block.order.findIndex(id => !posts.get(id));
    return end < 0 ? block : {...block, order: block.order.slice(0, end), oldest: false};
}

/**
 * Keeps the newest posts of the given channels, and all of the current one if it is given. Drops the other channels.
 */
export function cleanUpPostsInChannel(
    postsInChannel: ById<PostBlock[]>,
    channelIds: string[],
    currentChannelId?: string,
): ById<PostBlock[]> {
    const kept: ById<PostBlock[]> = {};
    for (const id of channelIds) {
        const blocks = postsInChannel[id] ?? [];
        const recent = blocks.find(block => block.recent);
        if (id === currentChannelId) {
            kept[id] = blocks;
        } else if (recent) {
            kept[id] = [keepNewestPosts(recent)];
        }
    }
    return kept;
}
