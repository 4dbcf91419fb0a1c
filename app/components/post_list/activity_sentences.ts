import type {FormatText} from '@/i18n/use_text';
import {Posts} from '@/model/posts/constants';
import type {UserActivity, UserActivityEntry} from '@/model/posts/user_activity';
import {union} from '@/utils/records';

const {POST_TYPES} = Posts;

/** The part of the message ids that stands for each type of post. */
const KINDS = {
    [POST_TYPES.JOIN_CHANNEL]: 'joined_channel',
    [POST_TYPES.ADD_TO_CHANNEL]: 'added_to_channel',
    [POST_TYPES.REMOVE_FROM_CHANNEL]: 'removed_from_channel',
    [POST_TYPES.LEAVE_CHANNEL]: 'left_channel',
    [POST_TYPES.JOIN_TEAM]: 'joined_team',
    [POST_TYPES.ADD_TO_TEAM]: 'added_to_team',
    [POST_TYPES.REMOVE_FROM_TEAM]: 'removed_from_team',
    [POST_TYPES.LEAVE_TEAM]: 'left_team',
} as const;

export interface ActivitySentence {
    kind: (typeof KINDS)[keyof typeof KINDS];
    /** The names to show, with the current user first. A user who is not loaded is called "Someone". */
    names: string[];
    startsWithCurrentUser: boolean;
    /** The user who added them; empty when unknown. Sentences about removed users don't name the actor. */
    actor: string;
}

export interface SentenceContext {
    /** The id and the username of the current user. */
    userId: string;
    username: string;
    /** Whether to mention others who joined or left. */
    showJoinLeave: boolean;
    /** The usernames of the loaded users by id. */
    usernamesById: Record<string, string>;
    locale: string;
    text: FormatText;
}

/**
 * Whether one sentence can name the current user and others, as in "You and Ben joined". Most languages inflect the
 * verb after "you", so only English does this.
 */
const canCombineWithOthers = ({locale}: SentenceContext): boolean => locale.startsWith('en');

/**
 * Reduces an entry to the current user if they hide messages about others who join or leave. Entries that they caused
 * stay complete.
 */
function applyJoinLeaveSetting(entry: UserActivityEntry, context: SentenceContext): UserActivityEntry | [] {
    const {userId, username, showJoinLeave} = context;
    if (showJoinLeave || entry.actorId === userId) {
        return entry;
    }
    const own = entry.userIds.filter(person => person === userId || person === username);
    return own.length ? {...entry, userIds: own} : [];
}

/** Merges the entries about removed users into one at the end, whose actor is `actorId`. */
function mergeRemovals(entries: UserActivityEntry[], actorId: string): UserActivityEntry[] {
    const isRemoval = ({postType}: UserActivityEntry) => postType === POST_TYPES.REMOVE_FROM_CHANNEL;
    const userIds = union(
        [],
        entries.filter(isRemoval).flatMap(entry => entry.userIds),
    );
    const others = entries.filter(entry => !isRemoval(entry));
    return userIds.length ? [...others, {postType: POST_TYPES.REMOVE_FROM_CHANNEL, userIds, actorId}] : others;
}

/**
 * Returns the sentences for a combined entry about users who joined or left. Except in English, the current user has a
 * separate sentence.
 */
export function getActivitySentences(activity: UserActivity, context: SentenceContext): ActivitySentence[] {
    const {userId, username, usernamesById, text} = context;
    const isCurrentUser = (person: string) => person === userId || person === username;
    const getName = (person: string) => {
        const name = usernamesById[person] ?? (activity.allUsernames.includes(person) ? person : undefined);
        return name ? `@${name}` : text('channel_loader.someone');
    };
    // Some languages inflect "you" here or add a word to the name, so the actor has texts of its own.
    const getActorName = (actorId: string) => {
        if (actorId === userId) {
            return text('combined_system_message.actor_you');
        }
        const name = usernamesById[actorId];
        return name ? text('combined_system_message.actor_name', {name: `@${name}`}) : '';
    };
    const entries = activity.messageData.flatMap(entry => applyJoinLeaveSetting(entry, context));
    return mergeRemovals(entries, userId).flatMap(({postType, userIds, actorId = ''}) => {
        const kind = KINDS[postType as keyof typeof KINDS];
        const own = userIds.some(isCurrentUser) ? [text('combined_system_message.you')] : [];
        const others = userIds.filter(person => !isCurrentUser(person)).map(getName);
        return (canCombineWithOthers(context) ? [[...own, ...others]] : [own, others])
            .filter(names => names.length)
            .map(names => ({kind, names, startsWithCurrentUser: names[0] === own[0], actor: getActorName(actorId)}));
    });
}
