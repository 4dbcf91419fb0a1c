import {getDayNumber, getDayStart} from '@/model/users/timezone';
import {Posts} from './constants';
import {isCombinedUserActivityPost, isFromWebhook, isUserActivityPost, shouldFilterJoinLeavePost} from './posts';
import type {PostRecord} from './types';

/*
 * The items of a post list are texts, the newest first: a post id, a date line, the line above new messages, or an item
 * that combines consecutive user-activity posts.
 */

/** Followed by the time of the first post of the day. */
export const DATE_LINE = 'date-';
export const START_OF_NEW_MESSAGES = 'start-of-new-messages';
/** Followed by the post ids, the newest first, separated by "_". */
export const COMBINED_USER_ACTIVITY = 'user-activity-';
export const MAX_COMBINED_SYSTEM_POSTS = 100;

export const isStartOfNewMessages = (item: string): boolean => item === START_OF_NEW_MESSAGES;

export const isDateLine = (item?: string): boolean => item?.startsWith(DATE_LINE) ?? false;

const isLine = (item: string): boolean => isDateLine(item) || isStartOfNewMessages(item);

/** Whether the item is a post or a combined item, and not a line. */
export const containsPosts = (item: string): boolean => !isLine(item);

export const getDateForDateLine = (item: string): number => Number.parseInt(item.slice(DATE_LINE.length), 10);

export const getPostIdsForCombinedUserActivityPost = (item: string): string[] =>
    item.slice(COMBINED_USER_ACTIVITY.length).split('_');

export const postIdsOf = (item: string): string[] =>
    isCombinedUserActivityPost(item) ? getPostIdsForCombinedUserActivityPost(item) : [item];

/** Counts the posts in a list. Combined user-activity posts don't count. */
export const messageCount = (items: readonly string[]): number =>
    items.filter(item => containsPosts(item) && !isCombinedUserActivityPost(item)).length;

/** Tells where the line above the new posts is, if any. `items` has the newest first, and `inView` the oldest. */
export function findNewMessagesLine(
    items: readonly string[],
    inView: readonly string[],
): 'above' | 'in view' | 'below' | undefined {
    const line = items.indexOf(START_OF_NEW_MESSAGES);
    const [oldest, newest] = [items.indexOf(inView.at(0) ?? ''), items.indexOf(inView.at(-1) ?? '')];
    if (line < 0) {
        return undefined;
    }
    return oldest < line ? 'above' : newest > line ? 'below' : 'in view';
}

/** Returns the id of the newest post in the list, or an empty text. */
export const getFirstPostId = (items: readonly string[]): string =>
    postIdsOf(items.find(containsPosts) ?? '').at(0) ?? '';

/** The user who reads the list, and the settings that change it. */
export interface ListReader {
    userId: string;
    username: string;
    showJoinLeave: boolean;
    /** Whether the list has the prompts to add mentioned users to the channel. */
    showAddPrompts: boolean;
    /** Posts of other users and of webhooks after this time are new. 0 means that none are. */
    lastViewedAt: number;
    /** Days begin at midnight in this zone, by default that of the device. */
    timezone?: string;
}

/**
 * Returns the items of a list: the ids of the posts, a line above the first post of each day, and one above the first
 * new post. Both lists have the newest first. Leaves out the kinds of posts that `reader` hides, such as those about
 * joining.
 */
export function addSeparators(posts: readonly PostRecord[], reader: ListReader): string[] {
    const items: string[] = [];
    let [start, end] = [0, 0];
    let isNew = false;
    for (const post of posts.toReversed()) {
        if (
            (post.type === Posts.POST_TYPES.EPHEMERAL_ADD_TO_CHANNEL && !reader.showAddPrompts) ||
            shouldFilterJoinLeavePost(post, reader.showJoinLeave, reader.username)
        ) {
            continue;
        }
        const {lastViewedAt, timezone} = reader;
        if (!(post.create_at >= start && post.create_at < end)) {
            items.push(`${DATE_LINE}${post.create_at}`);
            const day = getDayNumber(post.create_at, timezone);
            [start, end] = [getDayStart(day, timezone), getDayStart(day + 1, timezone)];
        }
        const isOwn = post.user_id === reader.userId && !isFromWebhook(post);
        if (!isNew && lastViewedAt && post.create_at > lastViewedAt && !isOwn) {
            items.push(START_OF_NEW_MESSAGES);
            isNew = true;
        }
        items.push(post.id);
    }
    return items.reverse();
}

/**
 * Puts each run of user-activity posts, even of a single one, into a combined item. Items have up to 100 posts. Returns
 * the same list if there are none.
 */
export function combineUserActivity(items: string[], typeOf: (postId: string) => string | undefined): string[] {
    const combined: string[] = [];
    /** The number of posts in the last item, if it can take more. */
    let run = 0;
    let found = false;
    for (const item of items) {
        if (isLine(item) || !isUserActivityPost(typeOf(item) ?? '')) {
            combined.push(item);
            run = 0;
        } else if (run > 0 && run < MAX_COMBINED_SYSTEM_POSTS) {
            combined[combined.length - 1] += `_${item}`;
            run += 1;
        } else {
            combined.push(COMBINED_USER_ACTIVITY + item);
            run = 1;
            found = true;
        }
    }
    return found ? combined : items;
}
