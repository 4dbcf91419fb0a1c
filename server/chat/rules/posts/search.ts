import type {ChannelRecord} from '@/model/channels/types';
import {Posts} from '@/model/posts/constants';
import type {PostRecord, PostSearchResponse} from '@/model/posts/types';
import type {SearchParams} from '@/model/search';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {wordsIn} from './message_text';
import {listPosts, WHOLE_THREADS} from './post_lists';

const DAY = 24 * 60 * 60 * 1000;

type Limit = (post: PostRecord) => boolean;
type Modifier = (chat: Chat, user: UserRow, value: string, zoneOffset: number) => Limit;

const startOfDay = (date: string, zoneOffset: number): number => Date.parse(`${date}T00:00:00Z`) - zoneOffset;

const from: Modifier = ({db}, _user, value) => {
    const name = value.replace(/^@/, '').toLowerCase();
    return post => db.users.get(post.user_id)?.username === name;
};

/** A channel by its name, or a conversation by the names of the others, such as "@ben,cleo". */
const inChannel: Modifier = ({db}, user, value) => {
    const name = value.replace(/^~/, '').toLowerCase();
    if (!name.startsWith('@')) {
        return post => db.channels.get(post.channel_id)?.name === name;
    }
    const named = new Set([user.username, ...name.slice(1).split(',')]);
    return ({channel_id}) => {
        const members = [...(db.channelMembers.get(channel_id)?.keys() ?? [])];
        return (
            db.channels.get(channel_id)?.team_id === '' &&
            members.length === named.size &&
            members.every(id => named.has(db.users.get(id)?.username ?? ''))
        );
    };
};

/** Words before a colon that limit a search instead of being searched for. */
const MODIFIERS = new Map<string, Modifier>([
    ['from', from],
    ['in', inChannel],
    ['channel', inChannel],
    [
        'on',
        (_chat, _user, date, offset) => {
            const start = startOfDay(date, offset);
            return ({create_at}) => create_at >= start && create_at < start + DAY;
        },
    ],
    ['before', (_chat, _user, date, offset) => post => post.create_at < startOfDay(date, offset)],
    ['after', (_chat, _user, date, offset) => post => post.create_at >= startOfDay(date, offset) + DAY],
]);

/** Writing that puts no blanks between its words. */
const UNSPACED =
    /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Thai}\p{Script=Lao}\p{Script=Khmer}\p{Script=Myanmar}]/u;

/** The words of a message that a searched term hits: itself, a phrase in quotes, or what begins like "term*". */
function hits(term: string, message: string, words: ReadonlySet<string>): string[] {
    if (term.startsWith('"')) {
        const phrase = term.slice(1, -1);
        return phrase && message.includes(phrase) ? [phrase] : [];
    }
    if (UNSPACED.test(term)) {
        return message.includes(term) ? [term] : [];
    }
    if (term.endsWith('*')) {
        return [...words].filter(word => word.startsWith(term.slice(0, -1)));
    }
    return words.has(term) ? [term] : [];
}

type Match = [post: PostRecord, words: string[]];

const searchedChannels = ({db}: Chat, user: UserRow, teamId: string, params: SearchParams): ChannelRecord[] =>
    [...db.channels.values()].filter(
        ({id, team_id, delete_at}) =>
            db.channelMembers.get(id)?.has(user.id) &&
            (!teamId || !team_id || team_id === teamId) &&
            (!delete_at || params.include_deleted_channels),
    );

interface Question {
    terms: string[];
    excluded: string[];
    /** Of each list, one has to hold: two authors are either the one or the other. */
    limits: Limit[][];
}

const PART = /(?<!\S)(-?)("[^"]*"|([a-z]+):\s*(\S+)|\S+)/gi;

function readQuestion(chat: Chat, user: UserRow, {terms: text, time_zone_offset = 0}: SearchParams): Question {
    const question: Question = {terms: [], excluded: [], limits: []};
    const wanted = new Map<Modifier, Limit[]>();
    for (const [, minus, part = '', name = '', value = ''] of text.matchAll(PART)) {
        const modifier = MODIFIERS.get(name.toLowerCase());
        const limit = modifier?.(chat, user, value, time_zone_offset * 1000);
        if (!modifier || !limit) {
            question[minus ? 'excluded' : 'terms'].push(part.toLowerCase());
        } else if (minus) {
            question.limits.push([post => !limit(post)]);
        } else {
            wanted.set(modifier, [...(wanted.get(modifier) ?? []), limit]);
        }
    }
    question.limits.push(...wanted.values());
    return question;
}

/** Searches the channels that the user belongs to: those of one team and all conversations, or all there are. */
export function searchPosts(chat: Chat, user: UserRow, teamId: string, params: SearchParams): PostSearchResponse {
    const {terms, excluded, limits} = readQuestion(chat, user, params);
    if (terms.length + limits.length === 0) {
        return {...listPosts(chat, user, [], WHOLE_THREADS), matches: {}};
    }

    const needed = params.is_or_search ? Math.min(terms.length, 1) : terms.length;
    const match = (post: PostRecord): Match[] => {
        const message = post.message.toLowerCase();
        const words = wordsIn(message);
        const hit = (term: string) => hits(term, message, words);
        const found = terms.map(hit).filter(({length}) => length > 0);
        return found.length >= needed && excluded.flatMap(hit).length === 0 ? [[post, found.flat()]] : [];
    };
    const matches = searchedChannels(chat, user, teamId, params)
        .flatMap(({id}) => chat.db.channelPosts.get(id) ?? [])
        .filter(post => !post.delete_at && !post.type.startsWith(Posts.SYSTEM_MESSAGE_PREFIX))
        .filter(post => limits.every(either => either.some(allows => allows(post))))
        .flatMap(match)
        .sort(([a], [b]) => b.create_at - a.create_at);
    const {page = 0, per_page: size = matches.length} = params;
    const shown = matches.slice(page * size, (page + 1) * size);
    const posts = shown.map(([post]) => post);
    return {
        ...listPosts(chat, user, posts, {...WHOLE_THREADS, skipFetchThreads: true}),
        matches: Object.fromEntries(shown.map(([post, words]) => [post.id, words])),
    };
}
