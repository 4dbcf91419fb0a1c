import {union} from '@/utils/records';
import {Posts} from './constants';
import type {PostRecord} from './types';

const {POST_TYPES} = Posts;

/** A sentence such as "Ann and Bob joined the channel". */
export interface UserActivityEntry {
    postType: string;
    /** The usernames of users without an id, then the ids of the others. */
    userIds: string[];
    /** The user who added or removed them. */
    actorId?: string;
}

export interface UserActivity {
    /** The users in the sentences, without duplicates. */
    allUserIds: string[];
    /** The users in the sentences whose id is unknown. */
    allUsernames: string[];
    messageData: UserActivityEntry[];
}

/** The order of the sentences. */
const ORDER: readonly string[] = [
    POST_TYPES.JOIN_TEAM,
    POST_TYPES.ADD_TO_TEAM,
    POST_TYPES.LEAVE_TEAM,
    POST_TYPES.REMOVE_FROM_TEAM,
    POST_TYPES.JOIN_CHANNEL,
    POST_TYPES.ADD_TO_CHANNEL,
    POST_TYPES.LEAVE_CHANNEL,
    POST_TYPES.REMOVE_FROM_CHANNEL,
    POST_TYPES.PURPOSE_CHANGE,
    POST_TYPES.HEADER_CHANGE,
    POST_TYPES.JOIN_LEAVE,
    POST_TYPES.DISPLAYNAME_CHANGE,
    POST_TYPES.CONVERT_CHANNEL,
    POST_TYPES.CHANNEL_DELETED,
    POST_TYPES.CHANNEL_UNARCHIVED,
    POST_TYPES.ADD_REMOVE,
    POST_TYPES.EPHEMERAL,
];

/** The position of each post type's sentence in the summary. */
export const postTypePriority: Readonly<Record<string, number>> = Object.fromEntries(
    ORDER.map((type, priority) => [type, priority]),
);

/** Compares two entries by the order of their sentences in the summary. */
export const comparePostTypes = (a: UserActivityEntry, b: UserActivityEntry): number =>
    (postTypePriority[a.postType] ?? ORDER.length) - (postTypePriority[b.postType] ?? ORDER.length);

/** Types with an actor who is not the user that joins or leaves. */
const TYPES_WITH_ACTOR: readonly string[] = [
    POST_TYPES.ADD_TO_TEAM,
    POST_TYPES.ADD_TO_CHANNEL,
    POST_TYPES.REMOVE_FROM_CHANNEL,
];

interface Group {
    postType: string;
    actorId?: string;
    ids: string[];
    usernames: string[];
}

const textOf = (...values: unknown[]): string | undefined =>
    values.find((value): value is string => typeof value === 'string' && value !== '');

/** Adds the user that a post is about. */
function addTo(group: Group, {props, user_id}: PostRecord): void {
    const id = group.actorId === undefined ? user_id : textOf(props?.addedUserId, props?.removedUserId);
    const username = textOf(props?.addedUsername, props?.removedUsername);
    if (id) {
        group.ids = union(group.ids, [id]);
    } else if (username) {
        group.usernames = union(group.usernames, [username]);
    }
}

/** Summarises user-activity posts, the newest first, in a few sentences. */
export function combineUserActivitySystemPost(posts: readonly PostRecord[] = []): UserActivity | undefined {
    if (!posts.length) {
        return undefined;
    }
    const groups = new Map<string, Group>();
    for (const post of posts) {
        const actorId = TYPES_WITH_ACTOR.includes(post.type) ? post.user_id : undefined;
        const key = `${post.type} ${actorId}`;
        const group = groups.get(key) ?? {postType: post.type, actorId, ids: [], usernames: []};
        groups.set(key, group);
        addTo(group, post);
    }
    const all = [...groups.values()];
    return {
        allUserIds: union(
            [],
            all.flatMap(({ids, actorId}) => (actorId === undefined ? ids : [...ids, actorId])),
        ),
        allUsernames: union(
            [],
            all.flatMap(({usernames}) => usernames),
        ),
        messageData: all
            .map(({postType, actorId, ids, usernames}): UserActivityEntry => {
                const userIds = [...usernames, ...ids];
                return actorId === undefined ? {postType, userIds} : {postType, userIds, actorId};
            })
            .sort(comparePostTypes),
    };
}
