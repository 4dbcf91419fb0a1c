import {Posts} from '@/model/posts/constants';
import type {PostBlock, PostRecord} from '@/model/posts/types';
import type {StoredThread} from '@/model/threads';
import type {ThreadsState} from '@/store/state';
import type {Lookup} from '@/utils/immutable_map';
import type {ById} from '@/utils/records';
import {mapValues} from '@/utils/records';

export const getAllFromThreadsInTeam = (threadsInTeam: ById<string[]>): string[] => Object.values(threadsInTeam).flat();

export function getAllFromPostsInChannel(postsInChannel: ById<PostBlock[]>): string[] {
    const ids: string[] = [];
    for (const blocks of Object.values(postsInChannel)) {
        for (const {order} of blocks) {
            ids.push(...order);
        }
    }
    return ids;
}

/** Leaves out threads that no team lists. */
export function listedThreads(threads: ById<StoredThread>, threadsInTeam: ById<string[]>): ById<StoredThread> {
    const listed = new Set(getAllFromThreadsInTeam(threadsInTeam));
    return Object.fromEntries(Object.entries(threads).filter(([id]) => listed.has(id)));
}

/** Keeps the newest threads of each team, and all of the current one. */
export function cleanUpThreadsInTeam(
    posts: Lookup<PostRecord>,
    threads: ById<StoredThread>,
    threadsInTeam: ById<string[]>,
    currentTeamId?: string,
    most = 60,
): Pick<ThreadsState, 'threads' | 'threadsInTeam'> {
    const lastReply = (id: string) => threads[id]?.last_reply_at ?? 0;
    const isLive = (id: string) => {
        const post = posts.get(id);
        return post !== undefined && post.state !== Posts.POST_DELETED;
    };
    const kept = mapValues(threadsInTeam, (ids, teamId) =>
        ids
            .filter(id => id in threads)
            .sort((a, b) => lastReply(b) - lastReply(a))
            .slice(0, teamId === currentTeamId ? undefined : most)
            .filter(isLive),
    );
    return {threadsInTeam: kept, threads: listedThreads(threads, kept)};
}

/** A block that was cut no longer reaches the channel's first post. */
const newest = (block: PostBlock, most: number): PostBlock =>
    block.order.length > most ? {...block, order: block.order.slice(0, most), oldest: false} : block;

/** Keeps the newest posts of some channels, and all of the current one. */
export function cleanUpPostsInChannel(
    postsInChannel: ById<PostBlock[]>,
    channelIds: string[],
    currentChannelId?: string,
    most = 60,
): ById<PostBlock[]> {
    const kept: ById<PostBlock[]> = {};
    for (const id of channelIds) {
        const blocks = postsInChannel[id] ?? [];
        const recent = blocks.find(block => block.recent);
        if (id === currentChannelId) {
            kept[id] = blocks;
        } else if (recent) {
            kept[id] = [newest(recent, most)];
        }
    }
    return kept;
}
