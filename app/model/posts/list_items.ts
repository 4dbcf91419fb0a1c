import {dayAround} from '@/utils/days';
import {Posts} from './constants';
import {isCombinedUserActivityPost, isUserActivityPost, shouldFilterJoinLeavePost} from './posts';
import type {PostRecord} from './types';

/*
 * A list of posts consists of items, the newest first: posts by their ids, lines between them, and entries that each
 * stand for a run of people coming and going.
 */

/** Followed by the time of the day's first post. */
export const DATE_LINE = 'date-';
export const START_OF_NEW_MESSAGES = 'start-of-new-messages';
/** Followed by the posts' ids, the newest first, with "_" between them. */
export const COMBINED_USER_ACTIVITY = 'user-activity-';
export const MAX_COMBINED_SYSTEM_POSTS = 100;

export const isStartOfNewMessages = (item: string): boolean => item === START_OF_NEW_MESSAGES;

export const isDateLine = (item?: string): boolean => item?.startsWith(DATE_LINE) ?? false;

const isLine = (item: string): boolean => isDateLine(item) || isStartOfNewMessages(item);

/** One or several posts, as opposed to a line between them. */
export const holdsPosts = (item: string): boolean => !isLine(item);

/** Result lists put more than the time into the id. */
export const getDateForDateLine = (item: string): number => Number.parseInt(item.slice(DATE_LINE.length), 10);

export const getPostIdsForCombinedUserActivityPost = (item: string): string[] =>
    item.slice(COMBINED_USER_ACTIVITY.length).split('_');

const postIdsOf = (item: string): string[] =>
    isCombinedUserActivityPost(item) ? getPostIdsForCombinedUserActivityPost(item) : [item];

export const messageCount = (items: readonly string[]): number =>
    items.filter(item => holdsPosts(item) && !isCombinedUserActivityPost(item)).length;

export const getFirstPostId = (items: readonly string[]): string => postIdsOf(items.find(holdsPosts) ?? '').at(0) ?? '';

/** Who reads the list, and how. */
export interface ListReader {
    userId: string;
    username: string;
    showJoinLeave: boolean;
    /** The prompt to add people to a channel belongs to the thread that is open. */
    showAddPrompts: boolean;
    /** Later posts of others are new; 0 for none. */
    lastViewedAt: number;
    /** The time by whose day a post is listed. */
    dayOf: (time: number) => number;
}

/** Puts a line before the first post of each day, and one before the first new post. Takes and gives the newest first. */
export function addSeparators(posts: readonly PostRecord[], reader: ListReader): string[] {
    const items: string[] = [];
    let [start, end] = [Number.NaN, Number.NaN];
    let isNew = false;
    for (const post of posts.toReversed()) {
        if (
            (post.type === Posts.POST_TYPES.EPHEMERAL_ADD_TO_CHANNEL && !reader.showAddPrompts) ||
            shouldFilterJoinLeavePost(post, reader.showJoinLeave, reader.username)
        ) {
            continue;
        }
        const time = reader.dayOf(post.create_at);
        if (!(time >= start && time < end)) {
            items.push(`${DATE_LINE}${time}`);
            [start, end] = dayAround(time);
        }
        const {lastViewedAt} = reader;
        if (!isNew && lastViewedAt && post.create_at > lastViewedAt && post.user_id !== reader.userId) {
            items.push(START_OF_NEW_MESSAGES);
            isNew = true;
        }
        items.push(post.id);
    }
    return items.reverse();
}

/** Makes one item of each run of people coming and going; the same list when there is none. */
export function combineUserActivity(items: string[], typeOf: (postId: string) => string | undefined): string[] {
    const combined: string[] = [];
    /** How many posts the last item stands for, if more can join it. */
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
