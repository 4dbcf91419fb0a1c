import {General} from '@/model/general';
import type {PostRecord} from '@/model/posts/types';
import {getCurrentUserId} from '@/store/selectors/current';
import {getStatusForUserId, getUser, getUsersByUsername} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';

/* What the store lacks for showing posts. */

/** They speak to everyone. */
const SPECIAL = new Set<string>(General.SPECIAL_MENTIONS);
const MENTION = /\B@(([a-z0-9_.-]*[a-z0-9_])[.-]*)/gi;

/** Usernames may end in signs that also end sentences: such a mention asks for both readings. */
export function getNeededAtMentionedUsernames(state: GlobalState, posts: readonly PostRecord[]): Set<string> {
    const needed = new Set<string>();
    for (const {message} of posts) {
        // The index of all users is not made for posts that mention nobody.
        const known = message.includes('@') ? getUsersByUsername(state) : {};
        for (const [, name = '', bare = ''] of message.matchAll(MENTION)) {
            if (!SPECIAL.has(bare) && !known[name] && !known[bare]) {
                needed.add(name).add(bare);
            }
        }
    }
    return needed;
}

export interface NeededPostData {
    usernames: string[];
    userIds: string[];
    /** Ids of users whose status is unknown. */
    statuses: string[];
}

export function getNeededPostData(state: GlobalState, posts: readonly PostRecord[]): NeededPostData {
    const authors = [...new Set(posts.map(post => post.user_id))];
    return {
        usernames: [...getNeededAtMentionedUsernames(state, posts)],
        userIds: authors.filter(id => id !== getCurrentUserId(state) && !getUser(state, id)),
        statuses: authors.filter(id => !getStatusForUserId(state, id)),
    };
}
