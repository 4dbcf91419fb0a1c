import {General} from '@/model/general';
import type {GroupRecord} from '@/model/groups';
import type {MentionKey, UserRecord} from '@/model/users/types';
import {findByTypedName} from './typed_names';

export interface Mention {
    /** The username, the group name or a word such as "channel", without the "@". */
    name: string;
    /** The punctuation after the name. */
    suffix: string;
    /** Whether it mentions the current user. */
    isHighlighted: boolean;
    user?: UserRecord;
}

interface Mentionable {
    findUser: (username: string) => UserRecord | undefined;
    findGroup: (name: string) => GroupRecord | undefined;
    mentionKeys: readonly MentionKey[];
    /** Treats "@all", "@channel" and "@here" as plain text. */
    disableAtChannelMentionHighlight?: boolean;
}

/** These keys contain common names: "@channel" contains "anne". */
const EVERYONE = new Set<string>(General.SPECIAL_MENTIONS.map(word => `@${word}`));

const CHANNEL_WIDE_MENTION = /^(?:all|channel|here)(?=_?(?:\W|$))/i;

/** Finds the user, group or channel-wide mention that a name in a message stands for. */
export function findMention(
    mentionName: string,
    {findUser, findGroup, mentionKeys, disableAtChannelMentionHighlight}: Mentionable,
): Mention | undefined {
    const typedName = mentionName.toLowerCase();
    const user = findByTypedName(typedName, /[._-]$/, findUser);
    if (user) {
        const name = user.username;
        const isHighlighted = mentionKeys.some(({key}) => key.includes(name) && !EVERYONE.has(key));
        return {name, suffix: mentionName.slice(name.length), isHighlighted, user};
    }
    const groupName = typedName.replace(/[._-]+$/, '');
    if (findGroup(groupName)) {
        const isHighlighted = mentionKeys.some(({key}) => key === `@${groupName}`);
        return {name: groupName, suffix: mentionName.slice(groupName.length), isHighlighted};
    }
    const [name] = (!disableAtChannelMentionHighlight && CHANNEL_WIDE_MENTION.exec(mentionName)) || [];
    return name ? {name, suffix: mentionName.slice(name.length), isHighlighted: true} : undefined;
}
