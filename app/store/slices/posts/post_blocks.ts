import {comparePosts, findPosts, newestTime, oldestTime} from '@/model/posts/posts';
import type {PostBlock, StoredPost} from '@/model/posts/types';
import type {ImmutableMap} from '@/utils/immutable_map';
import {byId, union} from '@/utils/records';

type PostTable = ImmutableMap<StoredPost>;

/** Sorts ids by their posts, and drops ids without a stored post. */
export const sortPostIds = (ids: string[], posts: PostTable): string[] =>
    findPosts(posts, ids).sort(comparePosts).map(byId);

/** Drops empty blocks, except for the one with the newest posts. */
export const removeNonRecentEmptyPostBlocks = (blocks: PostBlock[]): PostBlock[] =>
    blocks.filter(({order, recent}) => order.length || recent);

/** Merges two lists of post ids, the newest first. Returns `left` itself if it has all of them. */
export function mergePostOrder(left: string[], right: string[], posts: PostTable): string[] {
    const ids = union(left, right);
    return ids === left ? left : sortPostIds(ids, posts);
}

/**
 * Merges blocks of a channel's posts that overlap, and drops empty blocks except for the newest one. Returns `blocks`
 * itself if nothing would change, or if no block would be left.
 */
export function mergePostBlocks(blocks: PostBlock[], posts: PostTable): PostBlock[] {
    // Only the newest block can be empty.
    const start = ({order}: PostBlock) => newestTime(posts, order) || Number.POSITIVE_INFINITY;
    const merged: PostBlock[] = [];
    for (const block of removeNonRecentEmptyPostBlocks(blocks).sort((a, b) => start(b) - start(a))) {
        const newer = merged.at(-1);
        if (newer && oldestTime(posts, newer.order) <= start(block)) {
            merged[merged.length - 1] = {
                order: mergePostOrder(newer.order, block.order, posts),
                recent: newer.recent || block.recent,
                oldest: newer.oldest || block.oldest,
            };
        } else {
            merged.push(block);
        }
    }
    return merged.length && merged.length < blocks.length ? merged : blocks;
}
