/*
 * Serves the sidebar categories of one user in one team: listing, creating, ordering, updating and
 * deleting. Each route first turns the path into a pair of user id and team id, which is spread
 * into the calls of the rules. Updates of one or several categories share `update`, which reads
 * every body before it changes anything.
 */
import type {CategorySorting} from '@/model/channels/types';
import {invalidParam} from '../../errors';
import {type Ctx, type Fields, type Routes, readRecord, readRecords, readTexts, sendOk, textField} from '../../http';
import {
    type CategoryPatch,
    createCategory,
    deleteCategory,
    getCategories,
    getCategory,
    orderCategories,
    updateCategories,
} from '../../rules/channels/categories';
import {teamFromPath} from '../teams';
import {editableUserFromPath} from '../users/users';

const SORTINGS: ReadonlyArray<CategorySorting> = ['', 'alpha', 'recent', 'manual'];

/**
 * A missing list counts as empty, but `null` or a list with anything but texts throws.
 */
function readChannelIds({channel_ids = []}: Fields): string[] {
    if (!Array.isArray(channel_ids) || !channel_ids.every(id => typeof id === 'string')) {
        throw invalidParam('channel_ids');
    }
    return channel_ids;
}

/**
 * A patch holds all fields, not just those sent: without `muted: true` the category becomes
 * unmuted, and without `channel_ids` its list is empty.
 */
function readCategory(body: Fields): CategoryPatch {
    const sorting = SORTINGS.find(known => known === textField(body, 'sorting'));
    // The comparison with `undefined` matters, because the empty text is a valid sorting and would
    // fail a plain truth check.
    if (sorting === undefined) {
        throw invalidParam('sorting');
    }
    return {
        display_name: textField(body, 'display_name'),
        sorting,
        muted: body.muted === true,
        channel_ids: readChannelIds(body),
    };
}

/** The categories of a user's channel sidebar. */
export const categories: Routes = (api, chat) => {
    const path = '/users/:user_id/teams/:team_id/channels/categories';
    const sidebarFromPath = (c: Ctx) => [editableUserFromPath(chat, c).id, teamFromPath(chat, c).id] as const;

    // All ids and bodies are checked while the map is built, so one invalid body leaves all
    // categories unchanged. The answer consists of the same category objects that
    // `updateCategories` received as keys.
    const update = (c: Ctx, bodies: Fields[]) => {
        const sidebar = sidebarFromPath(c);
        const patches = new Map(
            bodies.map(body => [getCategory(chat, ...sidebar, textField(body, 'id')), readCategory(body)]),
        );
        updateCategories(chat, ...sidebar, patches);
        return [...patches.keys()];
    };

    api.get(path, c => {
        const found = getCategories(chat, ...sidebarFromPath(c));
        return c.json({categories: found, order: found.map(({id}) => id)});
    });
    api.post(path, async c => {
        const body = await readRecord(c);
        const draft = {display_name: textField(body, 'display_name'), channel_ids: readChannelIds(body)};
        return c.json(createCategory(chat, ...sidebarFromPath(c), draft), 201);
    });
    api.put(path, async c => c.json(update(c, await readRecords(c))));

    // Registered before the route with `:category_id`, whose pattern fits "order" too.
    api.put(`${path}/order`, async c => {
        const order = await readTexts(c);
        orderCategories(chat, ...sidebarFromPath(c), order);
        return c.json(order);
    });

    api.get(`${path}/:category_id`, c => c.json(getCategory(chat, ...sidebarFromPath(c), c.req.param('category_id'))));
    api.put(`${path}/:category_id`, async c => {
        // The id from the path comes last, so it wins over an id in the body. One body gives one
        // category, hence `[0]` below.
        const body = {...(await readRecord(c)), id: c.req.param('category_id')};
        return c.json(update(c, [body])[0]);
    });
    api.delete(`${path}/:category_id`, c => {
        const sidebar = sidebarFromPath(c);
        // The lookup takes user and team, so the category is searched for in this sidebar before
        // it is deleted.
        deleteCategory(chat, sidebar[0], getCategory(chat, ...sidebar, c.req.param('category_id') ?? ''));
        return sendOk(c);
    });
};
