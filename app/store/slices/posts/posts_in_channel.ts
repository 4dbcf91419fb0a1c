import {findPost, findPosts, getSentTime, isPostPendingOrFailed, newestTime, oldestTime} from '@/model/posts/posts';
import type {PostBlock, PostRecord, StoredPost} from '@/model/posts/types';
import {isGeneratedId} from '@/utils/generate_id';
import type {ImmutableMap} from '@/utils/immutable_map';
import {byId, drop, keep, put, removeItem, sameContent} from '@/utils/records';
import type {ActionOf} from '../../actions';
import {slice} from '../../slice';
import {onChannelRemoved} from './handlers';
import {mergePostBlocks, mergePostOrder, removeNonRecentEmptyPostBlocks, sortPostIds} from './post_blocks';

type PostTable = ImmutableMap<StoredPost>;
type Channels = Record<string, PostBlock[]>;

const recentBlock = (blocks?: PostBlock[]): PostBlock | undefined => blocks?.find(({recent}) => recent);

/** Replaces the ids of the recent block, or adds one. */
function putRecent(channels: Channels, channelId: string, order: string[]): Channels {
    const blocks = channels[channelId] ?? [];
    const recent = recentBlock(blocks);
    if (!recent) {
        return put(channels, channelId, [...blocks, {order, recent: true}]);
    }
    return order === recent.order
        ? channels
        : put(channels, channelId, blocks.with(blocks.indexOf(recent), {...recent, order}));
}

/** Drops ids without a stored post, which may have been deleted since the page was requested. */
const dropUnknown = (order: string[], posts: PostTable): string[] =>
    keep(order, id => findPost(posts, id) !== undefined);

function addBlock(channels: Channels, channelId: string, block: PostBlock, posts: PostTable): Channels {
    const added = {...block, order: dropUnknown(block.order, posts)};
    return put(channels, channelId, mergePostBlocks([...(channels[channelId] ?? []), added], posts));
}

/** The time of a post. NaN for local posts: they have the time of the device, which can't be compared. */
const timeOf = (posts: PostTable, id: string): number => (isGeneratedId(id) ? Number.NaN : getSentTime(posts, id));

/**
 * Inserts a post as close to an index as its time allows, because posts can arrive in the wrong order. A post that is
 * older than the block is not inserted: unknown posts may lie in between.
 */
function insert({order, oldest}: PostBlock, id: string, index: number, posts: PostTable): string[] {
    const time = timeOf(posts, id);
    if (!findPost(posts, id) || (!oldest && time < oldestTime(posts, order))) {
        return order;
    }
    if (Number.isNaN(time)) {
        return order.toSpliced(index, 0, id);
    }
    const older = order.findIndex(other => timeOf(posts, other) <= time);
    const newer = order.slice(0, older < 0 ? undefined : older).findLastIndex(other => timeOf(posts, other) > time);
    return order.toSpliced(Math.max(older < 0 ? index : Math.min(index, older), newer + 1), 0, id);
}

/** The index of a new post: behind failed posts, and behind pending ones if it is from the server. */
function indexOfNew(order: string[], id: string, posts: PostTable): number {
    const added = findPost(posts, id);
    const isSent = !added || !isPostPendingOrFailed(added);
    const index = order.findIndex(other => {
        const post = findPost(posts, other);
        return !post?.failed && !(isSent && post && isPostPendingOrFailed(post));
    });
    return index < 0 ? order.length : index;
}

/** Sorts a post that has just failed into the failed posts, the newest first. */
function moveFailed(order: string[], {id, create_at}: PostRecord, posts: PostTable): string[] {
    const others = removeItem(order, id);
    const index = others.findIndex(other => {
        const post = findPost(posts, other);
        return !post?.failed || post.create_at < create_at;
    });
    return others.toSpliced(index < 0 ? others.length : index, 0, id);
}

/**
 * Replaces the recent block by a new page. Posts that are newer than the page, or not sent yet, are added to it. Older
 * posts stay in a block of their own, unless that has the post right before the page: otherwise, unknown posts may lie
 * in between.
 */
function renewRecent(stored: PostBlock, page: PostBlock, posts: PostTable, idBefore = ''): PostBlock[] {
    const end = oldestTime(posts, page.order);
    if (oldestTime(posts, stored.order) > newestTime(posts, page.order)) {
        // The response is outdated: its posts are no longer the newest.
        return [stored, {...page, recent: false}];
    }
    const isJoined = stored.order.includes(idBefore || (page.order.at(-1) ?? ''));
    const isBefore = (id: string) => isJoined || getSentTime(posts, id) < end;
    const later = stored.order.filter(id => !isBefore(id));
    return [
        {...stored, order: stored.order.filter(isBefore), recent: false},
        {...page, order: mergePostOrder(page.order, later, posts)},
    ];
}

function removeIds(channels: Channels, channelId: string, isGone: (id: string) => boolean): Channels {
    const blocks = channels[channelId];
    if (!blocks?.some(({order}) => order.some(isGone))) {
        return channels;
    }
    const kept = blocks.map(block =>
        block.order.some(isGone) ? {...block, order: block.order.filter(id => !isGone(id))} : block,
    );
    return put(channels, channelId, removeNonRecentEmptyPostBlocks(kept));
}

type NewPost = ActionOf<'RECEIVED_NEW_POST'>;

function addNew(
    channels: Channels,
    {data: post, features}: Omit<NewPost, 'type'>,
    previous: PostTable,
    posts: PostTable,
): Channels {
    const {id, channel_id: channelId, pending_post_id: pendingId} = post;
    if (!channels[channelId] || (features?.collapsedThreadsEnabled && post.root_id)) {
        return channels;
    }
    const block = recentBlock(channels[channelId]) ?? {order: [], recent: true};
    const isListed = previous.has(id) && block.order.includes(id);
    const order = isListed ? block.order : insert(block, id, indexOfNew(block.order, id, posts), posts);
    return putRecent(
        channels,
        channelId,
        pendingId && pendingId !== id && order.includes(pendingId)
            ? sortPostIds(removeItem(order, pendingId), posts)
            : order,
    );
}

/**
 * The ids of the posts of each channel, in blocks without gaps. `previous` and `next` are the table of posts before and
 * after the action.
 */
export const postsInChannel = slice<Channels, [previous: PostTable, next: PostTable]>(
    {},
    {
        RECEIVED_NEW_POST: addNew,
        RECEIVED_NEW_POSTS: (channels, {data, features}, previous, posts) =>
            data.reduce((next, post) => addNew(next, {data: post, features}, previous, posts), channels),
        RECEIVED_POST: (channels, {data}, _previous, posts) => {
            const {id, channel_id: channelId, pending_post_id: pendingId} = data;
            const block = recentBlock(channels[channelId]);
            if (data.failed && block?.order.includes(id)) {
                return putRecent(channels, channelId, moveFailed(block.order, data, posts));
            }
            if (!block || !pendingId || pendingId === id || !block.order.includes(pendingId)) {
                return channels;
            }
            const order = removeItem(block.order, pendingId);
            const endOfFailed = order.findLastIndex(other => findPost(posts, other)?.failed) + 1;
            const index = Math.max(block.order.indexOf(pendingId), endOfFailed);
            return putRecent(
                channels,
                channelId,
                order.includes(id) ? order : insert({...block, order}, id, index, posts),
            );
        },
        RECEIVED_POSTS_IN_CHANNEL: (channels, {channelId, data, recent = false, oldest}, _previous, posts) => {
            const order = dropUnknown(data.order, posts);
            const blocks = channels[channelId];
            if (blocks && !order.length) {
                return channels;
            }
            const outdated = recent ? recentBlock(blocks) : undefined;
            if (outdated && sameContent(outdated.order, order)) {
                return channels;
            }
            const others = blocks?.filter(block => block !== outdated) ?? [];
            const page = {order, recent, oldest};
            const renewed = outdated ? renewRecent(outdated, page, posts, data.prev_post_id) : [page];
            return put(channels, channelId, mergePostBlocks([...others, ...renewed], posts));
        },
        RECEIVED_POSTS_AFTER: (channels, {channelId, data: {order}, afterPostId, recent = false}, _previous, posts) =>
            order.length ? addBlock(channels, channelId, {order: [...order, afterPostId], recent}, posts) : channels,
        RECEIVED_POSTS_BEFORE: (channels, {channelId, data: {order}, beforePostId, oldest}, _previous, posts) =>
            order.length
                ? addBlock(channels, channelId, {order: [beforePostId, ...order], recent: false, oldest}, posts)
                : channels,
        RECEIVED_POSTS_SINCE: (channels, {channelId, data}, _previous, posts) => {
            const {order, oldest} = recentBlock(channels[channelId]) ?? {};
            if (!order) {
                return channels;
            }
            if (data.prev_post_id) {
                const start = oldestTime(posts, data.order);
                const later = order.filter(id => !(getSentTime(posts, id) < start));
                const newest = mergePostOrder(dropUnknown(data.order, posts), later, posts);
                const others = channels[channelId]?.filter(({recent}) => !recent) ?? [];
                return put(channels, channelId, mergePostBlocks([...others, {order: newest, recent: true}], posts));
            }
            const known = new Set(order);
            const bound = oldest ? 0 : oldestTime(posts, order);
            const added = findPosts(posts, data.order).filter(
                post => !known.has(post.id) && !(post.create_at <= bound),
            );
            return added.length
                ? putRecent(channels, channelId, sortPostIds([...added.map(byId), ...order], posts))
                : channels;
        },
        POST_DELETED: (channels, {data}, previous) =>
            data.root_id ? channels : removeIds(channels, data.channel_id, id => previous.get(id)?.root_id === data.id),
        POST_REMOVED: (channels, {data}, previous) =>
            removeIds(
                channels,
                data.channel_id,
                id => id === data.id || (!data.root_id && previous.get(id)?.root_id === data.id),
            ),
        ...onChannelRemoved((channels, channelId) => drop(channels, channelId)),
    },
);
