import type {PostRecord} from '@/model/posts/types';
import type {SearchParams} from '@/model/search';
import {DAY_MS} from '@/utils/days';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {assertCount, MAX_SEARCH_TERMS} from '../../limits';
import {normalize} from './search_terms';

type PostFilter = (post: PostRecord) => boolean;
type Modifier = (chat: Chat, user: UserRow, value: string, zoneOffset: number) => PostFilter;

const startOfDay = (date: string, zoneOffset: number): number => Date.parse(`${date}T00:00:00Z`) - zoneOffset;

const fromUser: Modifier = ({db}, _user, value) => {
    const name = value.replace(/^@/, '').toLowerCase();
    return post => db.users.get(post.user_id)?.username === name;
};

/** Finds posts in a channel, given by name, or in a direct or group channel, given by the other members as "@ben,cleo". */
const inChannel: Modifier = ({db}, user, value) => {
    const name = value.replace(/^~/, '').toLowerCase();
    if (!name.startsWith('@')) {
        return post => db.channels.get(post.channel_id)?.name === name;
    }
    const named = new Set([user.username, ...name.slice(1).split(',')]);
    return ({channel_id}) => {
        const members = db.channelMembers.get(channel_id);
        return (
            db.channels.get(channel_id)?.team_id === '' &&
            members?.size === named.size &&
            [...members.keys()].every(id => named.has(db.users.get(id)?.username ?? ''))
        );
    };
};

/** Filters that are written as a word with a colon, such as "from:ben". */
const MODIFIERS = new Map<string, Modifier>([
    ['from', fromUser],
    ['in', inChannel],
    ['channel', inChannel],
    [
        'on',
        (_chat, _user, date, offset) => {
            const start = startOfDay(date, offset);
            return ({create_at}) => create_at >= start && create_at < start + DAY_MS;
        },
    ],
    [
        'before',
        (_chat, _user, date, offset) => {
            const start = startOfDay(date, offset);
            return ({create_at}) => create_at < start;
        },
    ],
    [
        'after',
        (_chat, _user, date, offset) => {
            const end = startOfDay(date, offset) + DAY_MS;
            return ({create_at}) => create_at >= end;
        },
    ],
]);

interface SearchQuery {
    terms: string[];
    excluded: string[];
    /** A post has to pass one filter of each list. For example, "from:ada from:ben" finds the posts of both. */
    filters: PostFilter[][];
}

const TERM = new RegExp(String.raw`(?<!\S)(-?)("[^"]*"|(${[...MODIFIERS.keys()].join('|')}):\s*(\S+)|\S+)`, 'g');
/** Punctuation after a word, which a search ignores: "party?" also finds "the party is on". */
const END_OF_CLAUSE = /(?<=[\p{L}\p{M}\p{N}])[.,;!?]+$/u;

export function parseQuery(chat: Chat, user: UserRow, {terms: text, time_zone_offset = 0}: SearchParams): SearchQuery {
    const query: SearchQuery = {terms: [], excluded: [], filters: []};
    const filtersByModifier = new Map<Modifier, PostFilter[]>();
    const parts = [...normalize(text).matchAll(TERM)];
    assertCount('search terms', parts.length, MAX_SEARCH_TERMS);
    for (const [, minus, part = '', name = '', value = ''] of parts) {
        const modifier = MODIFIERS.get(name);
        const filter = modifier?.(chat, user, value, time_zone_offset * 1000);
        if (!modifier || !filter) {
            query[minus ? 'excluded' : 'terms'].push(part.replace(END_OF_CLAUSE, ''));
        } else if (minus) {
            query.filters.push([post => !filter(post)]);
        } else {
            filtersByModifier.set(modifier, [...(filtersByModifier.get(modifier) ?? []), filter]);
        }
    }
    query.filters.push(...filtersByModifier.values());
    return query;
}
