import {
    comparePosts,
    findPost,
    findPosts,
    isPostPendingOrFailed,
    newestTime,
    oldestTime,
    sentAt,
} from '@/model/posts/posts';
import type {PostBlock, PostRecord} from '@/model/posts/types';
import {isGeneratedId} from '@/utils/generate_id';
import {byId, drop, keep, put, removeItem, sameContent} from '@/utils/records';
import type {Table} from '@/utils/table';
import {slice} from '../../slice';
import {mergePostBlocks, mergePostOrder, removeNonRecentEmptyPostBlocks, sortIds} from './blocks';
import {onChannelGone} from './handlers';

type PostTable = Table<PostRecord>;
type Channels = Record<string, PostBlock[]>;

const recentBlock = (blocks?: PostBlock[]): PostBlock | undefined => blocks?.find(({recent}) => recent);

/** Replaces the ids of the run that holds the channel's newest posts, or starts that run. */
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

/** Without what was deleted while the page was on its way: nothing would tell its place. */
const shownOf = (order: string[], posts: PostTable): string[] => keep(order, id => findPost(posts, id) !== undefined);

function addBlock(channels: Channels, channelId: string, block: PostBlock, posts: PostTable): Channels {
    const added = {...block, order: shownOf(block.order, posts)};
    return put(channels, channelId, mergePostBlocks([...(channels[channelId] ?? []), added], posts));
}

/** What only this device has dated may stand anywhere among the others. */
const timeOf = (posts: PostTable, id: string): number => (isGeneratedId(id) ? Number.NaN : sentAt(posts, id));

/**
 * Puts a post as near to the wanted place as its time allows: answers and events overtake one another. One from before the
 * run, such as one that was sent long ago though its answer got lost, stays out: others may stand in between. So does one
 * that is known to be deleted, as nothing tells its place.
 */
function insert({order, oldest}: PostBlock, id: string, wanted: number, posts: PostTable): string[] {
    const time = timeOf(posts, id);
    if (!findPost(posts, id) || (!oldest && time < oldestTime(posts, order))) {
        return order;
    }
    if (Number.isNaN(time)) {
        return order.toSpliced(wanted, 0, id);
    }
    const older = order.findIndex(other => timeOf(posts, other) <= time);
    const newer = order.slice(0, older < 0 ? undefined : older).findLastIndex(other => timeOf(posts, other) > time);
    return order.toSpliced(Math.max(older < 0 ? wanted : Math.min(wanted, older), newer + 1), 0, id);
}

/**
 * What could not be sent stays at the channel's end, and so does what is being sent: there it will stand once it is sent,
 * and does not jump.
 */
function placeOfNew(order: string[], id: string, posts: PostTable): number {
    const added = findPost(posts, id);
    const isSent = !added || !isPostPendingOrFailed(added);
    const place = order.findIndex(other => {
        const post = findPost(posts, other);
        return !post?.failed && !(isSent && post && isPostPendingOrFailed(post));
    });
    return place < 0 ? order.length : place;
}

/** Among what could not be sent, a post stands in the order of writing. Until then, it stood before all of it. */
function putFailed(order: string[], {id, create_at}: PostRecord, posts: PostTable): string[] {
    const others = removeItem(order, id);
    const place = others.findIndex(other => {
        const post = findPost(posts, other);
        return !post?.failed || post.create_at < create_at;
    });
    return others.toSpliced(place < 0 ? others.length : place, 0, id);
}

/**
 * The channel's newest posts, loaded again. What came after them or waits to be sent joins them. What was written before
 * them stays apart unless it holds the post right before them: during an outage, others may have been written in between,
 * though an event brought the next one.
 */
function renew(stored: PostBlock, page: PostBlock, posts: PostTable, idBefore = ''): PostBlock[] {
    const end = oldestTime(posts, page.order);
    if (oldestTime(posts, stored.order) > newestTime(posts, page.order)) {
        // The answer is so old that its posts are the newest no more.
        return [stored, {...page, recent: false}];
    }
    const isJoined = stored.order.includes(idBefore || (page.order.at(-1) ?? ''));
    const isBefore = (id: string) => isJoined || sentAt(posts, id) < end;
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

/** Each channel's posts as unbroken runs. Reads the posts as they were before the action, and as they are after it. */
interface News<Data> {
    data: Data;
    features?: {collapsedThreadsEnabled?: boolean};
}

function takeNew(channels: Channels, {data: post, features}: News<PostRecord>, previous: PostTable, posts: PostTable) {
    const {id, channel_id: channelId, pending_post_id: pendingId} = post;
    if (!channels[channelId] || (features?.collapsedThreadsEnabled && post.root_id)) {
        return channels;
    }
    const block = recentBlock(channels[channelId]) ?? {order: [], recent: true};
    const isListed = previous.has(id) && block.order.includes(id);
    const order = isListed ? block.order : insert(block, id, placeOfNew(block.order, id, posts), posts);
    return putRecent(
        channels,
        channelId,
        pendingId && pendingId !== id && order.includes(pendingId)
            ? sortIds(removeItem(order, pendingId), posts, comparePosts)
            : order,
    );
}

export const postsInChannel = slice<Channels, [previous: PostTable, next: PostTable]>(
    {},
    {
        RECEIVED_NEW_POST: takeNew,
        RECEIVED_NEW_POSTS: (channels, {data, features}, previous, posts) =>
            data.reduce((next, post) => takeNew(next, {data: post, features}, previous, posts), channels),
        RECEIVED_POST: (channels, {data}, _previous, posts) => {
            const {id, channel_id: channelId, pending_post_id: pendingId} = data;
            const block = recentBlock(channels[channelId]);
            if (data.failed && block?.order.includes(id)) {
                return putRecent(channels, channelId, putFailed(block.order, data, posts));
            }
            if (!block || !pendingId || pendingId === id || !block.order.includes(pendingId)) {
                return channels;
            }
            const order = removeItem(block.order, pendingId);
            const place = block.order.indexOf(pendingId);
            return putRecent(
                channels,
                channelId,
                order.includes(id) ? order : insert({...block, order}, id, place, posts),
            );
        },
        RECEIVED_POSTS_IN_CHANNEL: (channels, {channelId, data, recent = false, oldest}, _previous, posts) => {
            const order = shownOf(data.order, posts);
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
            const renewed = outdated ? renew(outdated, page, posts, data.prev_post_id) : [page];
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
            const known = new Set(order);
            const bound = oldest ? 0 : oldestTime(posts, order);
            const added = findPosts(posts, data.order).filter(
                post => !known.has(post.id) && !(post.create_at <= bound),
            );
            return added.length
                ? putRecent(channels, channelId, sortIds([...added.map(byId), ...order], posts, comparePosts))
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
        ...onChannelGone((channels, channelId) => drop(channels, channelId)),
    },
);
