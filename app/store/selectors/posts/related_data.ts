import {General} from '@/model/general';
import {Posts} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import {getCurrentUserId} from '@/store/selectors/current';
import {getStatusForUserId, getUser, getUsersByUsername} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';

const SPECIAL_MENTIONS = new Set<string>(General.SPECIAL_MENTIONS);
/** Matches a mention twice, with and without the dots and dashes at its end: "@ann." gives "ann." and "ann". */
const MENTION = /\B@(([a-z0-9_.-]*[a-z0-9_])[.-]*)/g;

/** The text in which a post can mention users. For a guest who was added, the app writes a sentence of its own. */
const getMentionText = ({type, message, props}: PostRecord): string =>
    type === Posts.POST_TYPES.ADD_GUEST_TO_CHANNEL ? `@${props.addedUsername ?? ''}` : message;

/**
 * Mentioned usernames without a stored profile, in lower case. Usernames can end in a dot, so "Ask @Bob." gives both
 * "bob." and "bob".
 */
export function getNeededAtMentionedUsernames(state: GlobalState, posts: readonly PostRecord[]): Set<string> {
    const needed = new Set<string>();
    for (const text of posts.map(getMentionText)) {
        // Building the index of usernames is slow, and most posts mention nobody.
        const stored = text.includes('@') ? getUsersByUsername(state) : {};
        for (const [, full = '', name = ''] of text.toLowerCase().matchAll(MENTION)) {
            if (!SPECIAL_MENTIONS.has(name) && !stored[full] && !stored[name]) {
                needed.add(full).add(name);
            }
        }
    }
    return needed;
}

export interface NeededPostData {
    usernames: string[];
    userIds: string[];
    /** Ids of users whose status is not stored. */
    statuses: string[];
}

/** Returns the authors of the posts and the participants of their threads. */
export const getPostUserIds = (posts: readonly PostRecord[]): string[] => [
    ...new Set(posts.flatMap(({user_id, participants}) => [user_id, ...(participants ?? []).map(({id}) => id)])),
];

/** The profiles and statuses that are missing to show the posts. */
export function getNeededPostData(state: GlobalState, posts: readonly PostRecord[]): NeededPostData {
    const authors = [...new Set(posts.map(post => post.user_id))];
    return {
        usernames: [...getNeededAtMentionedUsernames(state, posts)],
        userIds: getPostUserIds(posts).filter(id => id !== getCurrentUserId(state) && !getUser(state, id)),
        statuses: authors.filter(id => !getStatusForUserId(state, id)),
    };
}
