import {union} from '@/utils/records';
import {Posts} from './constants';
import type {PostRecord} from './types';

const {POST_TYPES} = Posts;

/** One sentence about people who came or went. */
export interface UserActivityEntry {
    postType: string;
    /** Whom it is about: first the names of those whose ids are unknown, then ids. */
    userIds: string[];
    /** Who added or removed them. */
    actorId?: string;
}

export interface UserActivity {
    /** All who are named, each once. */
    allUserIds: string[];
    allUsernames: string[];
    messageData: UserActivityEntry[];
}

/** The order in which sentences of several kinds follow each other. */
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

export const postTypePriority: Readonly<Record<string, number>> = Object.fromEntries(
    ORDER.map((type, priority) => [type, priority]),
);

export const comparePostTypes = (a: UserActivityEntry, b: UserActivityEntry): number =>
    (postTypePriority[a.postType] ?? ORDER.length) - (postTypePriority[b.postType] ?? ORDER.length);

/** What is done to people by somebody else. */
const DONE_TO_OTHERS: readonly string[] = [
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

/** Adds the person whom a post is about. */
function addTo(group: Group, {props, user_id}: PostRecord): void {
    const id = group.actorId === undefined ? user_id : textOf(props?.addedUserId, props?.removedUserId);
    const username = textOf(props?.addedUsername, props?.removedUsername);
    if (id) {
        group.ids = union(group.ids, [id]);
    } else if (username) {
        group.usernames = union(group.usernames, [username]);
    }
}

/** Says in few sentences what a run of posts about people coming and going tells, the newest first. */
export function combineUserActivitySystemPost(posts: readonly PostRecord[] = []): UserActivity | undefined {
    if (!posts.length) {
        return undefined;
    }
    const groups = new Map<string, Group>();
    for (const post of posts) {
        const actorId = DONE_TO_OTHERS.includes(post.type) ? post.user_id : undefined;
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
