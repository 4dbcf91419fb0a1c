import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';
import {Posts} from '@/model/posts/constants';
import type {PostProps, PostRecord} from '@/model/posts/types';

export interface SystemSentence {
    id: MessageId;
    values: TextValues;
    /** The values are plain text, which must not be rendered as markdown. */
    isPlain?: boolean;
}

type SentenceValues = Record<'username' | 'addedUsername' | 'before' | 'after', string>;

const {POST_TYPES} = Posts;

const toText = (value: unknown): string => (typeof value === 'string' ? value : '');

const toMention = (name: string): string => (!name || name.startsWith('@') ? name : `@${name}`);

/** Builds the sentence for a changed header or purpose: updated, set or removed. */
function describeChange<P extends 'header_message_and_forget' | 'purpose_message'>(
    kind: P,
    {username, before, after}: SentenceValues,
    names: [before: string, after: string],
): Omit<SystemSentence, 'isPlain'> | undefined {
    if (!username || !(before || after)) {
        return undefined;
    }
    const setOrRemoved = after ? 'updated_to' : 'removed';
    return {
        id: `mobile.system_message.update_channel_${kind}.${before && after ? 'updated_from' : setOrRemoved}`,
        values: {username, [names[0]]: before, [names[1]]: after},
    };
}

type Sentences = Partial<Record<string, (values: SentenceValues) => SystemSentence | undefined>>;

const SENTENCES: Sentences = {
    [POST_TYPES.HEADER_CHANGE]: values =>
        describeChange('header_message_and_forget', values, ['oldHeader', 'newHeader']),
    [POST_TYPES.PURPOSE_CHANGE]: values => {
        const sentence = describeChange('purpose_message', values, ['oldPurpose', 'newPurpose']);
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

/** Sentences about guests take the username from the post's props, and not from its author. */
const GUEST_SENTENCES: Sentences = {
    [POST_TYPES.GUEST_JOIN_CHANNEL]: ({username}) =>
        username ? {id: 'api.channel.guest_join_channel.post_and_forget', values: {username}} : undefined,
    [POST_TYPES.ADD_GUEST_TO_CHANNEL]: ({username, addedUsername}) =>
        username && addedUsername ? {id: 'api.channel.add_guest.added', values: {username, addedUsername}} : undefined,
};

/** The channel fields that changed. The post has their values in its props as `old_header` and `new_header`. */
const CHANGED_FIELDS: Partial<Record<string, string>> = {
    [POST_TYPES.HEADER_CHANGE]: 'header',
    [POST_TYPES.PURPOSE_CHANGE]: 'purpose',
    [POST_TYPES.DISPLAYNAME_CHANGE]: 'displayname',
};

/** Whether the app has its own sentence for a type. Posts of other types show their message. */
export const hasSystemSentence = (type: string): boolean => type in SENTENCES || type in GUEST_SENTENCES;

/** Returns the app's sentence for a system message. Undefined if its type has none, or the post lacks the values. */
export function getSystemSentence(
    {type, props}: Pick<PostRecord, 'type'> & {props?: PostProps},
    authorName: string,
): SystemSentence | undefined {
    const field = CHANGED_FIELDS[type];
    const values = {
        addedUsername: toMention(toText(props?.addedUsername)),
        before: toText(props?.[`old_${field}`]),
        after: toText(props?.[`new_${field}`]),
    };
    return (
        SENTENCES[type]?.({...values, username: toMention(authorName)}) ??
        GUEST_SENTENCES[type]?.({...values, username: toMention(toText(props?.username))})
    );
}
