import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';

/* The texts that ask for a confirmation before a message notifies many users. */

export interface QuestionText {
    text: MessageId;
    values: TextValues;
}

/**
 * The question for "@all" and "@channel" or, with `onlyHere`, for "@here". `memberCount` includes the sender, whom the
 * text doesn't count. Time zones are left out if there are 0.
 */
export function buildChannelWideMentionMessage(
    memberCount: number,
    timezones: number,
    onlyHere: boolean,
): QuestionText {
    const subject = onlyHere ? 'entire_channel_here' : 'entire_channel';
    const values = {totalMembers: memberCount - 1, timezones};
    return timezones
        ? {text: `mobile.post_textbox.${subject}.message.with_timezones`, values}
        : {text: `mobile.post_textbox.${subject}.message`, values};
}

/** The question for one or more mentioned groups. Time zones are left out if there are 0. */
export function buildGroupMentionsMessage(mentions: string[], totalMembers: number, timezones: number): QuestionText {
    const subject = mentions.length > 1 ? 'multi_group' : 'one_group';
    const last = mentions.at(-1) ?? '';
    return {
        text: `mobile.post_textbox.${subject}.message.${timezones ? 'with' : 'without'}_timezones`,
        values: {
            mention: last,
            mentions: mentions.slice(0, -1),
            finalMention: last,
            totalMembers,
            timezones,
        },
    };
}
