import type {GroupMemberCountRecord} from '@/model/channels/types';
import type {GroupRecord} from '@/model/groups';
import {NOTIFY_ALL_MEMBERS} from '@/model/views';
import {escapeRegex} from '@/utils/escape_regex';
import type {ById} from '@/utils/records';

/* Whom a message would notify, found without drawing it: nobody is notified from within code. */

const FENCE = /^ *(~{3,})(?!~)/;

/** Drops blocks between lines of tildes. One that does not end is text. */
function withoutFences(text: string): string {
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

/** Drops what stands between two equal runs of backticks, be it a word or a block. */
function withoutSpans(text: string): string {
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

const withoutCode = (text: string): string => withoutSpans(withoutFences(text));

/** The mentions of a text that are among the given ones, in lower case, each as a word: "@all." but not "@all.team". */
function findMentions(text: string, mentions: string[]): string[] {
    if (!mentions.length || !text.includes('@')) {
        return [];
    }
    const names = mentions.map(escapeRegex).join('|');
    // Looking ahead first spares looking back from every character, which long lines of underscores would make slow.
    const pattern = new RegExp(`(?=@)(?<![a-z0-9]_*)(?:${names})(?![._-]*[a-z0-9])`, 'gi');
    return Array.from(withoutCode(text).matchAll(pattern), ([mention]) => mention.toLowerCase());
}

export const textContainsAtAllAtChannel = (text: string): boolean =>
    findMentions(text, ['@all', '@channel']).length > 0;

export const textContainsAtHere = (text: string): boolean => findMentions(text, ['@here']).length > 0;

/** In the order in which the text first names them. The map goes by the words that mention the groups. */
export function groupsMentionedInText(groups: ReadonlyMap<string, GroupRecord>, text: string): GroupRecord[] {
    const known = new Map([...groups].map(([mention, group]) => [mention.toLowerCase(), group]));
    const found = new Set(findMentions(text, [...known.keys()]));
    return [...found].flatMap(mention => known.get(mention) ?? []);
}

/** How many people of the largest group read the channel. Small groups are no reason to ask. */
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
