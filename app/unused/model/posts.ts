import {Posts} from '@/model/posts/constants';
import {containsPosts, postIdsOf} from '@/model/posts/list_items';
import type {PostEmbedRecord, PostMetadata, PostRecord} from '@/model/posts/types';

/** Returns the first embed, such as a link preview. */
export const getEmbedFromMetadata = (metadata?: PostMetadata): PostEmbedRecord | null => metadata?.embeds?.[0] ?? null;

/** Whether the post was written with the command "/me". */
export const isMeMessage = (post: PostRecord): boolean => post.type === Posts.POST_TYPES.ME;

/** Returns the id of the oldest post in the list, or an empty text. */
export const getLastPostId = (items: readonly string[]): string =>
    postIdsOf(items.findLast(containsPosts) ?? '').at(-1) ?? '';

/** The index of the oldest post or combined item in the list, or 0. */
export const getLastPostIndex = (items: readonly string[]): number => Math.max(0, items.findLastIndex(containsPosts));
