import type {DraftFile} from '@/model/drafts';
import type {GroupRecord} from '@/model/groups';
import {NOTIFY_ALL_MEMBERS} from '@/model/views';
import {groupsMentionedInText, textContainsAtAllAtChannel, textContainsAtHere} from './group_mentions';

/** Matches a message that only consists of "+" and an emoji code, such as "+:tada:". */
export const IS_REACTION_REGEX = /^\+:([^:\s]+):$/;

export const MAX_MESSAGE_LENGTH_FALLBACK = 4000;

const STATUSES = ['online', 'away', 'dnd', 'offline'] as const;

export type CommandStatus = (typeof STATUSES)[number];

/** Returns the command's name: `/away now` gives `away`. */
export const getStatusFromSlashCommand = (text: string): string => (text.split(' ', 1)[0] ?? '').slice(1);

/** Whether a command's name, such as "away", sets the user's status. */
export const isStatusSlashCommand = (word: string): word is CommandStatus =>
    (STATUSES as readonly string[]).includes(word);

/** Whether the draft has content, fits the length limit and has no running uploads. Failed files are no content. */
export function isSendable(text: string, files: readonly DraftFile[], maxLength: number): boolean {
    const {length} = text.trim();
    const hasContent = length > 0 || files.some(({failed}) => !failed);
    return length <= maxLength && hasContent && !files.some(({loading}) => loading);
}

export interface SendContext {
    maxMessageLength: number;
    isOutOfOffice: boolean;
    /** Whether the server wants a confirmation before a message notifies many users. */
    confirmsMentions: boolean;
    mayMentionChannel: boolean;
    /** Undefined until the channel's stats are loaded. */
    memberCount: number | undefined;
    /** The groups that the user can mention in the channel, by their mention, such as "@developers". */
    groups: ReadonlyMap<string, GroupRecord>;
}

export type SendPlan =
    | {step: 'refuse'}
    | {step: 'react'; emojiName: string}
    | {step: 'ask_about_failed_files'}
    | {step: 'ask_to_leave_out_of_office'; status: CommandStatus}
    | {step: 'run_command'}
    | {step: 'count_members'}
    | {step: 'ask_to_notify_channel'; memberCount: number; onlyHere: boolean}
    | {step: 'ask_to_notify_groups'; groups: GroupRecord[]}
    | {step: 'post'};

/** Decides what a press on "Send" does with a draft. The steps are run by `sendDraft`. */
export function planSend(text: string, files: readonly DraftFile[], context: SendContext): SendPlan {
    if (!isSendable(text, files, context.maxMessageLength)) {
        return {step: 'refuse'};
    }
    // Phones begin a text with a capital letter.
    const emojiName = IS_REACTION_REGEX.exec(text)?.[1]?.toLowerCase();
    if (emojiName) {
        return {step: 'react', emojiName};
    }
    if (files.some(({failed}) => failed)) {
        return {step: 'ask_about_failed_files'};
    }
    if (text.startsWith('/')) {
        const status = getStatusFromSlashCommand(text);
        return context.isOutOfOffice && isStatusSlashCommand(status)
            ? {step: 'ask_to_leave_out_of_office', status}
            : {step: 'run_command'};
    }
    return context.confirmsMentions ? planQuestion(text, context) : {step: 'post'};
}

function planQuestion(text: string, context: SendContext): SendPlan {
    const {mayMentionChannel, memberCount} = context;
    const toAll = textContainsAtAllAtChannel(text);
    if (toAll || textContainsAtHere(text)) {
        if (!mayMentionChannel) {
            return {step: 'post'};
        }
        if (memberCount === undefined) {
            return {step: 'count_members'};
        }
        return memberCount > NOTIFY_ALL_MEMBERS
            ? {step: 'ask_to_notify_channel', memberCount, onlyHere: !toAll}
            : {step: 'post'};
    }
    const groups = groupsMentionedInText(context.groups, text);
    return groups.length ? {step: 'ask_to_notify_groups', groups} : {step: 'post'};
}
