import type {GroupRecord} from '@/model/groups';
import type {MentionKey, UserRecord} from '@/model/users/types';
import {findByWrittenName} from './written_names';

export interface Mention {
    /** Without the "@"; the username where a user is mentioned. */
    name: string;
    /** What follows the name without a space between. */
    suffix: string;
    isHighlighted: boolean;
    user?: UserRecord;
}

interface Mentionable {
    findUser: (username: string) => UserRecord | undefined;
    findGroup: (name: string) => GroupRecord | undefined;
    mentionKeys: readonly MentionKey[];
    disableAtChannelMentionHighlight?: boolean;
}

const EVERYONE = /^(?:all|channel|here)(?=_?(?:\W|$))/i;

/** Whom a written name mentions; nothing when it is nobody's. */
export function findMention(
    mentionName: string,
    {findUser, findGroup, mentionKeys, disableAtChannelMentionHighlight}: Mentionable,
): Mention | undefined {
    const written = mentionName.toLowerCase();
    const user = findByWrittenName(written, /[._-]$/, findUser);
    if (user) {
        const name = user.username;
        const isHighlighted = mentionKeys.some(({key}) => key.includes(name));
        return {name, suffix: mentionName.slice(name.length), isHighlighted, user};
    }
    const groupName = written.replace(/[._-]+$/, '');
    if (findGroup(groupName)) {
        const isHighlighted = mentionKeys.some(({key}) => key === `@${groupName}`);
        return {name: groupName, suffix: mentionName.slice(groupName.length), isHighlighted};
    }
    const [name] = (!disableAtChannelMentionHighlight && EVERYONE.exec(mentionName)) || [];
    return name ? {name, suffix: mentionName.slice(name.length), isHighlighted: true} : undefined;
}
