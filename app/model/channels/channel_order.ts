import type {PostRecord} from '@/model/posts/types';
import {collator} from '@/utils/collation';
import {type ById, byId} from '@/utils/records';
import {isChannelMuted} from './channels';
import type {ChannelMemberRecord, ChannelRecord} from './types';

type Named = Pick<ChannelRecord, 'name' | 'display_name'>;

const compareTexts = (locale: string, a: string, b: string): number =>
    collator(locale).compare(a.toLowerCase(), b.toLowerCase());

export const sortChannelsByDisplayName = (locale: string, a: Named, b: Named): number =>
    a.display_name && b.display_name && a.display_name !== b.display_name
        ? compareTexts(locale, a.display_name, b.display_name)
        : compareTexts(locale, a.name, b.name);

/** The newest post may be known before the channel's record tells of it. */
const lastActivity = (lastPosts: ById<PostRecord>, channel: ChannelRecord): number =>
    Math.max(channel.last_post_at, lastPosts[channel.id]?.create_at ?? 0);

const TYPE_ORDER = {O: 0, P: 1, D: 2, G: 2};
const PUNCTUATION = /[.,'"/#!$%^&*;:{}=\-_`~()]/g;

const lettersOf = ({display_name}: Named): string => display_name.replace(PUNCTUATION, '');

/** Public channels, then private ones, then the others; in each group, punctuation does not count. */
export function sortChannelsByTypeAndDisplayName(locale: string, a: ChannelRecord, b: ChannelRecord): number {
    const [first, second] = [lettersOf(a), lettersOf(b)];
    return (
        TYPE_ORDER[a.type] - TYPE_ORDER[b.type] ||
        (first === second ? compareTexts(locale, a.name, b.name) : compareTexts(locale, first, second))
    );
}

/** All that a channel's place in a list depends on: while this is the same, the list need not be sorted anew. */
export interface Place extends Named {
    id: string;
    group: number;
    activity: number;
}

/**
 * What the sorting does not go by is left blank. Muted channels come last, except where mentions come first: there they
 * stand between the channels with mentions and the rest.
 */
export const placesOf = (
    channels: ChannelRecord[],
    memberships: ById<ChannelMemberRecord> = {},
    lastPosts: ById<PostRecord> = {},
    sorting = 'alpha',
    mentionsFirst = false,
): Place[] =>
    channels.map(channel => {
        const {id, name, display_name} = channel;
        const member = memberships[id];
        const group = isChannelMuted(member) ? 1 : mentionsFirst && !member?.mention_count ? 2 : 0;
        return sorting === 'recent'
            ? {id, group, activity: lastActivity(lastPosts, channel), name: '', display_name: ''}
            : {id, group, activity: 0, name, display_name};
    });

const comparePlaces =
    (locale: string) =>
    (a: Place, b: Place): number =>
        a.group - b.group || b.activity - a.activity || sortChannelsByDisplayName(locale, a, b);

export const sortPlaces = (places: Place[], locale: string): string[] =>
    places.toSorted(comparePlaces(locale)).map(byId);

type GetName = (channel: ChannelRecord) => string;

const placeByName =
    (memberships: ById<ChannelMemberRecord>, getName: GetName) =>
    (channel: ChannelRecord): Place => {
        const name = getName(channel);
        const group = Number(isChannelMuted(memberships[channel.id]));
        return {id: channel.id, group, activity: 0, name, display_name: name};
    };

/** Muted channels come last; those of the same name keep their order. */
export const placesByName = (
    channels: ChannelRecord[],
    memberships: ById<ChannelMemberRecord>,
    getName: GetName,
): Place[] => channels.map(placeByName(memberships, getName));

/** Compares two channels by name, the muted ones last. */
export function makeCompareChannels(getName: GetName, locale: string, memberships: ById<ChannelMemberRecord>) {
    const compare = comparePlaces(locale);
    const toPlace = placeByName(memberships, getName);
    return (a: ChannelRecord, b: ChannelRecord): number => compare(toPlace(a), toPlace(b));
}

/** The latest activity comes first, in muted channels too. */
export const placesByRecency = (channels: ChannelRecord[], lastPosts: ById<PostRecord>): Place[] =>
    channels.map(channel => ({
        id: channel.id,
        group: 0,
        activity: lastActivity(lastPosts, channel),
        name: '',
        display_name: '',
    }));
