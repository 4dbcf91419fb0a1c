import type {GroupMemberCountRecord} from '@/model/channels/types';
import type {GroupRecord} from '@/model/groups';
import {NOTIFY_ALL_MEMBERS} from '@/model/views';
import {escapeRegex} from '@/utils/escape_regex';
import type {ById} from '@/utils/records';

/* Finds whom a message mentions, without rendering it. Mentions inside code notify nobody. */

const FENCE = /^ *(~{3,})(?!~)/;

/** Removes code blocks between lines of tildes. An unclosed block is ordinary text. */
function removeFencedCode(text: string): string {
    const kept: string[] = [];
    let fence = '';
    let opened = 0;
    for (const line of text.split('\n')) {
        kept.push(line);
        if (fence && line.trim() === fence) {
            kept.length = opened;
            fence = '';
        } else if (!fence) {
            fence = FENCE.exec(line)?.[1] ?? '';
            opened = kept.length - 1;
        }
    }
    return kept.join('\n');
}

/** Removes inline code and code blocks between two equal runs of backticks. */
function removeBacktickCode(text: string): string {
    const runs = Array.from(text.matchAll(/`+/g), ({0: {length}, index}) => ({length, index}));
    const last = new Map(runs.map(({length, index}) => [length, index]));
    let kept = '';
    let from = 0;
    for (let opening = 0; opening < runs.length; opening++) {
        const {length = 0, index = 0} = runs[opening] ?? {};
        if ((last.get(length) ?? 0) > index) {
            kept += text.slice(from, index);
            do {
                opening++;
            } while (runs[opening]?.length !== length);
            from = (runs[opening]?.index ?? 0) + length;
        }
    }
    return kept + text.slice(from);
}

const removeCode = (text: string): string => removeBacktickCode(removeFencedCode(text));

/**
 * Returns those of the given mentions that the text contains, in lower case. "@all." contains "@all", "@all.team" does
 * not.
 */
function findMentions(text: string, mentions: string[]): string[] {
    if (!mentions.length || !text.includes('@')) {
        return [];
    }
    const names = mentions.map(escapeRegex).join('|');
    // The look-ahead for "@" avoids a look-behind at every character, which is slow for long runs of underscores.
    const pattern = new RegExp(`(?=@)(?<![a-z0-9]_*)(?:${names})(?![._-]*[a-z0-9])`, 'gi');
    return Array.from(removeCode(text).matchAll(pattern), ([mention]) => mention.toLowerCase());
}

/** Whether the text mentions "@all" or "@channel" outside of code. */
export const textContainsAtAllAtChannel = (text: string): boolean =>
    findMentions(text, ['@all', '@channel']).length > 0;

/** Whether the text mentions "@here" outside of code. */
export const textContainsAtHere = (text: string): boolean => findMentions(text, ['@here']).length > 0;

/**
 * Returns the groups that the text mentions outside of code, in its order. The map's keys are mentions such as
 * "@developers".
 */
export function groupsMentionedInText(groups: ReadonlyMap<string, GroupRecord>, text: string): GroupRecord[] {
    const known = new Map([...groups].map(([mention, group]) => [mention.toLowerCase(), group]));
    const found = new Set(findMentions(text, [...known.keys()]));
    return [...found].flatMap(mention => known.get(mention) ?? []);
}

/**
 * Returns the data for asking whether a message may notify groups: their mentions, and the numbers of channel members
 * and of time zones in the largest group. Both are 0 if every group is so small that no question is needed.
 */
export function mapGroupMentions(counts: ById<GroupMemberCountRecord>, groups: GroupRecord[]) {
    const largest = groups
        .flatMap(({id}) => counts[id] ?? [])
        .filter(count => count.channel_member_count > NOTIFY_ALL_MEMBERS)
        .reduce<GroupMemberCountRecord | undefined>(
            (best, count) => (best && best.channel_member_count >= count.channel_member_count ? best : count),
            undefined,
        );
    return {
        groupMentionsSet: new Set(groups.map(({name}) => `@${name}`)),
        memberNotifyCount: largest?.channel_member_count ?? 0,
        channelTimezoneCount: largest?.channel_member_timezones_count ?? 0,
    };
}
