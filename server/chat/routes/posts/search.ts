/*
 * Turns the body of a search request into SearchParams and waits for searchPosts. Both routes
 * share find and differ in the team id: the one without a team passes an empty id.
 */
import type {SearchParams} from '@/model/search';
import {invalidParam} from '../../errors';
import {type Ctx, type Fields, type Routes, readRecord, textField} from '../../http';
import {searchPosts} from '../../rules/posts/search';
import {teamFromPath} from '../teams';

/**
 * Missing and null both give undefined. A number sent as text, such as "2", is refused and not
 * converted.
 */
function number(body: Fields, name: string): number | undefined {
    const value = body[name] ?? undefined;
    if (value !== undefined && typeof value !== 'number') {
        throw invalidParam(name);
    }
    return value;
}

/**
 * The flags must be exactly true: 'true' or 1 counts as false.
 */
const readParams = (body: Fields): SearchParams => ({
    terms: textField(body, 'terms'),
    is_or_search: body.is_or_search === true,
    include_deleted_channels: body.include_deleted_channels === true,
    time_zone_offset: number(body, 'time_zone_offset'),
    page: number(body, 'page'),
    per_page: number(body, 'per_page'),
});

/** The search for posts, in one team or in all teams of the user. */
export const search: Routes = (api, chat) => {
    const find = async (c: Ctx, teamId: string) =>
        c.json(await searchPosts(chat, c.get('user'), teamId, readParams(await readRecord(c))));

    api.post('/posts/search', c => find(c, ''));
    api.post('/teams/:team_id/posts/search', c => find(c, teamFromPath(chat, c).id));
};
