import type {PostRecord} from '@/model/posts/types';
import {collator} from '@/utils/collation';
import {type ById, byId} from '@/utils/records';
import {isChannelMuted} from './channels';
import type {ChannelMemberRecord, ChannelRecord} from './types';

type Named = Pick<ChannelRecord, 'name' | 'display_name'>;

const compareTexts = (locale: string, a: string, b: string): number =>
    collator(locale).compare(a.toLowerCase(), b.toLowerCase());

/** Compares two channels by display name and, if that is the same or missing, by their name in URLs. */
export const sortChannelsByDisplayName = (locale: string, a: Named, b: Named): number =>
    a.display_name && b.display_name && a.display_name !== b.display_name
        ? compareTexts(locale, a.display_name, b.display_name)
        : compareTexts(locale, a.name, b.name);

/** The last post may be newer than the channel record. */
export const lastActivity = (lastPosts: ById<PostRecord>, channel: ChannelRecord): number =>
    Math.max(channel.last_post_at, lastPosts[channel.id]?.create_at ?? 0);

const TYPE_ORDER = {O: 0, P: 1, D: 2, G: 2};
const PUNCTUATION = /[.,'"/#!$%^&*;:{}=\-_`~()]/g;

const lettersOf = ({display_name}: Named): string => display_name.replace(PUNCTUATION, '');

/**
 * Compares two channels: public ones come first, then private ones, then direct and group channels, each by display
 * name without punctuation.
 */
export function sortChannelsByTypeAndDisplayName(locale: string, a: ChannelRecord, b: ChannelRecord): number {
    const [first, second] = [lettersOf(a), lettersOf(b)];
    return (
        TYPE_ORDER[a.type] - TYPE_ORDER[b.type] ||
        (first === second ? compareTexts(locale, a.name, b.name) : compareTexts(locale, first, second))
    );
}

/** The values that decide a channel's position in a list. The list is sorted again only when one of them changes. */
export interface SortKeys extends Named {
    id: string;
    /** Lower numbers come first. */
    group: number;
    /** The time of the last post, or 0 if the list is sorted by name. */
    activity: number;
}

export interface SortOptions {
    memberships?: ById<ChannelMemberRecord>;
    lastPosts?: ById<PostRecord>;
    /** "recent", or else by name. */
    sorting?: string;
    /** Lists unmuted channels with mentions first, then muted ones, then the others. Otherwise, muted ones are last. */
    mentionsFirst?: boolean;
    /** The open channel, if it had mentions when it was opened. It keeps its position after they are read. */
    keptMentionId?: string;
    /** With collapsed threads, mentions in replies don't count, as in the channel's badge. */
    collapsedThreads?: boolean;
}

/**
 * Returns the sort keys of channels. Keys that the chosen sorting ignores stay empty, so that their changes don't sort
 * the list again.
 */
export const getSortKeys = (
    channels: ChannelRecord[],
    {
        memberships = {},
        lastPosts = {},
        sorting = 'alpha',
        mentionsFirst = false,
        keptMentionId,
        collapsedThreads,
    }: SortOptions = {},
): SortKeys[] =>
    channels.map(channel => {
        const {id, name, display_name} = channel;
        const member = memberships[id];
        const mentions = collapsedThreads ? member?.mention_count_root : member?.mention_count;
        const hasMentions = Boolean(mentions) || id === keptMentionId;
        const group = isChannelMuted(member) ? 1 : mentionsFirst && !hasMentions ? 2 : 0;
        return sorting === 'recent'
            ? {id, group, activity: lastActivity(lastPosts, channel), name: '', display_name: ''}
            : {id, group, activity: 0, name, display_name};
    });

export const compareSortKeys =
    (locale: string) =>
    (a: SortKeys, b: SortKeys): number =>
        a.group - b.group || b.activity - a.activity || sortChannelsByDisplayName(locale, a, b);

/** Returns the channel ids in the order of their sort keys. */
export const sortByKeys = (channels: SortKeys[], locale: string): string[] =>
    channels.toSorted(compareSortKeys(locale)).map(byId);

type GetName = (channel: ChannelRecord) => string;

export const getNameKeys =
    (memberships: ById<ChannelMemberRecord>, getName: GetName) =>
    (channel: ChannelRecord): SortKeys => {
        const name = getName(channel);
        const group = Number(isChannelMuted(memberships[channel.id]));
        return {id: channel.id, group, activity: 0, name, display_name: name};
    };

/** Returns the sort keys for an order by name, with muted channels last. */
export const getSortKeysByName = (
    channels: ChannelRecord[],
    memberships: ById<ChannelMemberRecord>,
    getName: GetName,
): SortKeys[] => channels.map(getNameKeys(memberships, getName));

/** Returns the sort keys for an order by latest activity. Muted channels are not put last. */
export const getSortKeysByRecency = (channels: ChannelRecord[], lastPosts: ById<PostRecord>): SortKeys[] =>
    channels.map(channel => ({
        id: channel.id,
        group: 0,
        activity: lastActivity(lastPosts, channel),
        name: '',
        display_name: '',
    }));
