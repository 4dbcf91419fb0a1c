import {Posts} from '@/model/posts/constants';
import type {UserActivity, UserActivityEntry} from '@/model/posts/user_activity';
import {union} from '@/utils/records';

const {POST_TYPES} = Posts;

/** What the texts about each kind of coming and going are called by. */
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
    /** As they are written, the reader first. */
    names: string[];
    isReaderFirst: boolean;
    /** Who added or removed them; empty when unknown. */
    actor: string;
}

export interface ActivityReader {
    userId: string;
    username: string;
    showJoinLeave: boolean;
    /** Usernames by user id, as far as they are known. */
    usernames: Record<string, string>;
    /** The reader at the start of a sentence and within one, and a person who is not known. */
    you: string;
    youWithin: string;
    someone: string;
}

/** Who hides others' coming and going still reads what concerns them, and what they did. */
function keepForReader(entry: UserActivityEntry, reader: ActivityReader): UserActivityEntry | [] {
    const {userId, username, showJoinLeave} = reader;
    if (showJoinLeave || entry.actorId === userId) {
        return entry;
    }
    const own = entry.userIds.filter(person => person === userId || person === username);
    return own.length ? {...entry, userIds: own} : [];
}

/** All who were removed stand in one sentence, whoever removed them, after the others. */
function gatherRemoved(entries: UserActivityEntry[], actorId: string): UserActivityEntry[] {
    const isRemoval = ({postType}: UserActivityEntry) => postType === POST_TYPES.REMOVE_FROM_CHANNEL;
    const userIds = union(
        [],
        entries.filter(isRemoval).flatMap(entry => entry.userIds),
    );
    const others = entries.filter(entry => !isRemoval(entry));
    return userIds.length ? [...others, {postType: POST_TYPES.REMOVE_FROM_CHANNEL, userIds, actorId}] : others;
}

/** What an entry for people coming and going says, sentence by sentence. */
export function getActivitySentences(activity: UserActivity, reader: ActivityReader): ActivitySentence[] {
    const {userId, username, usernames, you, youWithin, someone} = reader;
    const isReader = (person: string) => person === userId || person === username;
    const nameOf = (person: string) => {
        const name = usernames[person] ?? (activity.allUsernames.includes(person) ? person : undefined);
        return name ? `@${name}` : someone;
    };
    const entries = activity.messageData.flatMap(entry => keepForReader(entry, reader));
    return gatherRemoved(entries, userId).map(({postType, userIds, actorId = ''}) => {
        const others = userIds.filter(person => !isReader(person)).map(nameOf);
        const isReaderFirst = userIds.some(isReader);
        const actor = usernames[actorId] ? `@${usernames[actorId]}` : '';
        return {
            kind: KINDS[postType as keyof typeof KINDS],
            names: isReaderFirst ? [you, ...others] : others,
            isReaderFirst,
            actor: actorId === userId ? youWithin : actor,
        };
    });
}
