import type {FormatText} from '@/i18n/use_text';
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
    locale: string;
    text: FormatText;
}

/** Only English verbs are the same for "you and Ada" as for "Ben and Ada". In other languages, each gets a sentence. */
const standsWithOthers = ({locale}: ActivityReader): boolean => locale.startsWith('en');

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
    const {userId, username, usernames, text} = reader;
    const isReader = (person: string) => person === userId || person === username;
    const nameOf = (person: string) => {
        const name = usernames[person] ?? (activity.allUsernames.includes(person) ? person : undefined);
        return name ? `@${name}` : text('channel_loader.someone');
    };
    // Some languages inflect "you" here, or put a word beside a name.
    const nameActor = (actorId: string) => {
        if (actorId === userId) {
            return text('combined_system_message.actor_you');
        }
        const name = usernames[actorId];
        return name ? text('combined_system_message.actor_name', {name: `@${name}`}) : '';
    };
    const entries = activity.messageData.flatMap(entry => keepForReader(entry, reader));
    return gatherRemoved(entries, userId).flatMap(({postType, userIds, actorId = ''}) => {
        const kind = KINDS[postType as keyof typeof KINDS];
        const own = userIds.some(isReader) ? [text('combined_system_message.you')] : [];
        const others = userIds.filter(person => !isReader(person)).map(nameOf);
        return (standsWithOthers(reader) ? [[...own, ...others]] : [own, others])
            .filter(names => names.length)
            .map(names => ({kind, names, isReaderFirst: names[0] === own[0], actor: nameActor(actorId)}));
    });
}
