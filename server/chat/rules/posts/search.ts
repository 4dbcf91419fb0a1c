import {setImmediate} from 'node:timers/promises';
import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {Posts} from '@/model/posts/constants';
import type {PostRecord, PostSearchResponse} from '@/model/posts/types';
import type {SearchParams} from '@/model/search';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {getMentionText} from './mentions';
import {splitWords} from './message_text';
import {createPostList, WITH_THREADS} from './post_lists';
import {parseQuery} from './search_query';
import {containsTerm, findMatches, normalize} from './search_terms';

/** How long a search runs until other requests get their turn. */
const MAX_BLOCKING_MS = 10;

type Match = [post: PostRecord, words: string[]];

const getSearchedChannels = ({db}: Chat, user: UserRow, teamId: string, params: SearchParams): ChannelRecord[] =>
    [...db.channels.values()].filter(
        ({id, team_id, delete_at}) =>
            db.channelMembers.get(id)?.has(user.id) &&
            (!teamId || !team_id || team_id === teamId) &&
            (!delete_at || params.include_deleted_channels),
    );

/**
 * Searches the user's channels in a team, and the user's direct and group channels. Without a team, searches all teams.
 * Leaves out system messages and, unless the parameters include them, archived channels. Returns a page of at most 200
 * posts, newest first.
 */
export async function searchPosts(
    chat: Chat,
    user: UserRow,
    teamId: string,
    params: SearchParams,
): Promise<PostSearchResponse> {
    const {terms, excluded, filters} = parseQuery(chat, user, params);
    if (terms.length + filters.length === 0) {
        return {...createPostList(chat, user, [], WITH_THREADS), matches: {}};
    }

    const needed = params.is_or_search ? Math.min(terms.length, 1) : terms.length;
    const match = (post: PostRecord): Match[] => {
        const message = normalize(getMentionText(post));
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
            await setImmediate();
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
