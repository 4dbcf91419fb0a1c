import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';
import {Posts} from '@/model/posts/constants';
import type {PostProps, PostRecord} from '@/model/posts/types';

export interface SystemSentence {
    id: MessageId;
    values: TextValues;
    /** What people wrote into it is no markdown. */
    isPlain?: boolean;
}

type Words = Record<'username' | 'addedUsername' | 'before' | 'after', string>;

const {POST_TYPES} = Posts;

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

const mention = (name: string): string => (!name || name.startsWith('@') ? name : `@${name}`);

/** Tells of a change by what was there before, and what is there now. */
function changed<P extends 'header_message_and_forget' | 'purpose_message'>(
    kind: P,
    {username, before, after}: Words,
    names: [before: string, after: string],
): Omit<SystemSentence, 'isPlain'> | undefined {
    if (!username || !(before || after)) {
        return undefined;
    }
    const removedOrSet = after ? 'updated_to' : 'removed';
    return {
        id: `mobile.system_message.update_channel_${kind}.${before && after ? 'updated_from' : removedOrSet}`,
        values: {username, [names[0]]: before, [names[1]]: after},
    };
}

type Sentences = Partial<Record<string, (words: Words) => SystemSentence | undefined>>;

const SENTENCES: Sentences = {
    [POST_TYPES.HEADER_CHANGE]: words => changed('header_message_and_forget', words, ['oldHeader', 'newHeader']),
    [POST_TYPES.PURPOSE_CHANGE]: words => {
        const sentence = changed('purpose_message', words, ['oldPurpose', 'newPurpose']);
        return sentence && {...sentence, isPlain: true};
    },
    [POST_TYPES.DISPLAYNAME_CHANGE]: ({username, before, after}) =>
        username
            ? {
                  id: 'mobile.system_message.update_channel_displayname_message_and_forget.updated_from',
                  values: {username, oldDisplayName: before, newDisplayName: after},
              }
            : undefined,
    [POST_TYPES.CHANNEL_DELETED]: ({username}) => ({
        id: 'mobile.system_message.channel_archived_message',
        values: {username},
    }),
    [POST_TYPES.CHANNEL_UNARCHIVED]: ({username}) =>
        username ? {id: 'mobile.system_message.channel_unarchived_message', values: {username}} : undefined,
};

/** Guests are named by the post itself. */
const GUEST_SENTENCES: Sentences = {
    [POST_TYPES.GUEST_JOIN_CHANNEL]: ({username}) =>
        username ? {id: 'api.channel.guest_join_channel.post_and_forget', values: {username}} : undefined,
    [POST_TYPES.ADD_GUEST_TO_CHANNEL]: ({username, addedUsername}) =>
        username && addedUsername ? {id: 'api.channel.add_guest.added', values: {username, addedUsername}} : undefined,
};

/** The fields that hold what was changed. */
const CHANGED_FIELDS: Partial<Record<string, string>> = {
    [POST_TYPES.HEADER_CHANGE]: 'header',
    [POST_TYPES.PURPOSE_CHANGE]: 'purpose',
    [POST_TYPES.DISPLAYNAME_CHANGE]: 'displayname',
};

/** Whether there are words for posts of a type; others speak for themselves. */
export const hasSystemSentence = (type: string): boolean => type in SENTENCES || type in GUEST_SENTENCES;

/** What a post says that the server made, in words of the app's own. Nothing when it lacks what they tell of. */
export function getSystemSentence(
    {type, props}: Pick<PostRecord, 'type'> & {props?: PostProps},
    authorName: string,
): SystemSentence | undefined {
    const field = CHANGED_FIELDS[type];
    const words = {
        addedUsername: mention(textOf(props?.addedUsername)),
        before: textOf(props?.[`old_${field}`]),
        after: textOf(props?.[`new_${field}`]),
    };
    return (
        SENTENCES[type]?.({...words, username: mention(authorName)}) ??
        GUEST_SENTENCES[type]?.({...words, username: mention(textOf(props?.username))})
    );
}
