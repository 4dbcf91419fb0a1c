import {setImmediate} from 'node:timers/promises';
import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {Posts} from '@/model/posts/constants';
import type {PostRecord, PostSearchResponse} from '@/model/posts/types';
import type {SearchParams} from '@/model/search';
import {foldCase} from '@/utils/fold_case';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {assertCount, MAX_SEARCH_TERMS} from '../../limits';
import {isUnspaced, splitWords} from './message_text';
import {createPostList, WITH_THREADS} from './post_lists';

const DAY_MS = 24 * 60 * 60 * 1000;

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

const LETTER = /[\p{L}\p{M}\p{N}]/u;
const INNER_PUNCTUATION = /[\p{L}\p{M}\p{N}][^\p{L}\p{M}\p{N}]+[\p{L}\p{M}\p{N}]/u;

/** Whether a message contains a text with no letter before it and, unless it is only a word's beginning, none after. */
function containsWhole(message: string, text: string, isBeginning: boolean): boolean {
    const hasLetter = (index: number) => LETTER.test(message.charAt(index)) && !isUnspaced(message.charAt(index));
    for (let start = message.indexOf(text); start >= 0; start = message.indexOf(text, start + 1)) {
        if (!hasLetter(start - 1) && (isBeginning || !hasLetter(start + text.length))) {
            return true;
        }
    }
    return false;
}

/** Returns the parts of a message that match a term: a word, a phrase in quotes, or all words that begin like "term*". */
function findMatches(term: string, message: string, words: ReadonlySet<string>): string[] {
    if (term.startsWith('"')) {
        const phrase = term.slice(1, -1);
        return phrase && message.includes(phrase) ? [phrase] : [];
    }
    if (isUnspaced(term)) {
        return message.includes(term) ? [term] : [];
    }
    const isBeginning = term.endsWith('*');
    const text = isBeginning ? term.slice(0, -1) : term;
    // Also finds "nginx.conf" in a path. But "@ada.k" and "@ada.k-lee" are different people.
    if (INNER_PUNCTUATION.test(text) && !text.startsWith('@')) {
        return containsWhole(message, text, isBeginning) ? [text] : [];
    }
    if (isBeginning) {
        return [...words].filter(word => word.startsWith(text));
    }
    return words.has(term) ? [term] : [];
}

/** Whether a message contains the text of a term. It can be a part of a word, so the term may still not match. */
const containsTerm = (term: string, message: string): boolean => message.includes(term.replace(/^"|["*]$/g, ''));

/** Phones type curly quotation marks and apostrophes, other keyboards straight ones. */
const normalize = (text: string): string => foldCase(text).replace(/[‘’]/g, "'").replace(/[“”„]/g, '"');

/** How long a search runs until other requests get their turn. */
const MAX_BLOCKING_MS = 10;

let turn: Promise<unknown> = Promise.resolve();

/** Waits until other requests have had their turn. Then only one of the waiting searches continues. */
function runOthers(): Promise<unknown> {
    turn = turn.then(() => setImmediate());
    return turn;
}

/** The last search of each user. The next one waits for it. */
const lastSearches = new WeakMap<UserRow, Promise<unknown>>();

type Match = [post: PostRecord, words: string[]];

const getSearchedChannels = ({db}: Chat, user: UserRow, teamId: string, params: SearchParams): ChannelRecord[] =>
    [...db.channels.values()].filter(
        ({id, team_id, delete_at}) =>
            db.channelMembers.get(id)?.has(user.id) &&
            (!teamId || !team_id || team_id === teamId) &&
            (!delete_at || params.include_deleted_channels),
    );

interface SearchQuery {
    terms: string[];
    excluded: string[];
    /** A post has to pass one filter of each list. For example, "from:ada from:ben" finds the posts of both. */
    filters: PostFilter[][];
}

/** A term without letters, such as "§" or "&". */
const SYMBOLS = /^[\p{P}\p{Sm}\p{Sc}]+$/u;

/** The punctuation around a word that was copied from a sentence. */
const SENTENCE_MARKS = /^\(|[.,;:!?)]{1,3}$/g;

/** Leaves out what messages may have in another form: "§ 104," also finds "(§ 104". Symbols alone are searched for. */
function simplifyTerms(terms: string[]): string[] {
    const words = terms.filter(term => !SYMBOLS.test(term)).map(term => term.replace(SENTENCE_MARKS, ''));
    return words.length ? words : terms;
}

const TERM = /(?<!\S)(-?)("[^"]*"|([a-z]+):\s*(\S+)|\S+)/g;

function parseQuery(chat: Chat, user: UserRow, {terms: text, time_zone_offset = 0}: SearchParams): SearchQuery {
    const query: SearchQuery = {terms: [], excluded: [], filters: []};
    const filtersByModifier = new Map<Modifier, PostFilter[]>();
    const parts = [...normalize(text).matchAll(TERM)];
    assertCount('search terms', parts.length, MAX_SEARCH_TERMS);
    for (const [, minus, part = '', name = '', value = ''] of parts) {
        const modifier = MODIFIERS.get(name);
        const filter = modifier?.(chat, user, value, time_zone_offset * 1000);
        if (!modifier || !filter) {
            query[minus ? 'excluded' : 'terms'].push(part);
        } else if (minus) {
            query.filters.push([post => !filter(post)]);
        } else {
            filtersByModifier.set(modifier, [...(filtersByModifier.get(modifier) ?? []), filter]);
        }
    }
    query.filters.push(...filtersByModifier.values());
    return {...query, terms: simplifyTerms(query.terms)};
}

async function runSearch(chat: Chat, user: UserRow, teamId: string, params: SearchParams): Promise<PostSearchResponse> {
    const {terms, excluded, filters} = parseQuery(chat, user, params);
    if (terms.length + filters.length === 0) {
        return {...createPostList(chat, user, [], WITH_THREADS), matches: {}};
    }

    const needed = params.is_or_search ? Math.min(terms.length, 1) : terms.length;
    const match = (post: PostRecord): Match[] => {
        const message = normalize(post.message);
        // Checked first, because splitting every message into words takes too long.
        if (terms.filter(term => containsTerm(term, message)).length < needed) {
            return [];
        }
        const words = splitWords(message);
        const find = (term: string) => findMatches(term, message, words);
        const found = terms.map(find).filter(({length}) => length > 0);
        return found.length >= needed && excluded.flatMap(find).length === 0
            ? [[post, [...new Set(found.flat())]]]
            : [];
    };
    const posts = getSearchedChannels(chat, user, teamId, params)
        .flatMap(({id}) => chat.db.channelPosts.get(id) ?? [])
        .filter(post => !post.delete_at && !post.type.startsWith(Posts.SYSTEM_MESSAGE_PREFIX))
        .filter(post => filters.every(alternatives => alternatives.some(passes => passes(post))))
        .sort((a, b) => b.create_at - a.create_at);
    const {page = 0, per_page = General.PAGE_SIZE_MAXIMUM} = params;
    const size = Math.min(per_page, General.PAGE_SIZE_MAXIMUM);
    const matches: Match[] = [];
    let start = performance.now();
    for (const post of posts) {
        if (matches.length >= (page + 1) * size) {
            break;
        }
        // Searching thousands of long messages takes seconds.
        if (performance.now() - start > MAX_BLOCKING_MS) {
            await runOthers();
            start = performance.now();
        }
        matches.push(...match(post));
    }
    const shown = matches.slice(page * size);
    return {
        ...createPostList(
            chat,
            user,
            shown.map(([post]) => post),
            {...WITH_THREADS, skipFetchThreads: true},
        ),
        matches: Object.fromEntries(shown.map(([post, words]) => [post.id, words])),
    };
}

/**
 * Searches the user's channels in a team, and the user's direct and group channels. Without a team, searches all teams.
 * Leaves out system messages and, unless the parameters include them, archived channels. Returns a page of at most 200
 * posts, newest first. Runs one search at a time for each user.
 */
export function searchPosts(
    chat: Chat,
    user: UserRow,
    teamId: string,
    params: SearchParams,
): Promise<PostSearchResponse> {
    const search = () => runSearch(chat, user, teamId, params);
    const found = Promise.resolve(lastSearches.get(user)).then(search, search);
    lastSearches.set(user, found);
    return found;
}
