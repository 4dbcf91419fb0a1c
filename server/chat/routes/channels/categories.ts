import type {CategorySorting} from '@/model/channels/types';
import {invalidParam} from '../../errors';
import {type Ctx, done, type Fields, type Routes, readRecord, readRecords, readTexts, text} from '../../http';
import {
    type CategoryPatch,
    createCategory,
    deleteCategory,
    getCategories,
    getCategory,
    orderCategories,
    updateCategories,
} from '../../rules/channels/categories';
import {teamOf} from '../teams';
import {editableUser} from '../users/users';

const SORTINGS: ReadonlyArray<CategorySorting> = ['', 'alpha', 'recent', 'manual'];

function readChannelIds({channel_ids = []}: Fields): string[] {
    if (!Array.isArray(channel_ids) || !channel_ids.every(id => typeof id === 'string')) {
        throw invalidParam('channel_ids');
    }
    return channel_ids;
}

function readCategory(body: Fields): CategoryPatch {
    const sorting = SORTINGS.find(known => known === text(body, 'sorting'));
    if (sorting === undefined) {
        throw invalidParam('sorting');
    }
    return {
        display_name: text(body, 'display_name'),
        sorting,
        muted: body.muted === true,
        channel_ids: readChannelIds(body),
    };
}

export const categories: Routes = (api, chat) => {
    const path = '/users/:user_id/teams/:team_id/channels/categories';
    const sidebarOf = (c: Ctx) => [editableUser(chat, c).id, teamOf(chat, c).id] as const;

    const update = (c: Ctx, bodies: Fields[]) => {
        const sidebar = sidebarOf(c);
        const patches = new Map(
            bodies.map(body => [getCategory(chat, ...sidebar, text(body, 'id')), readCategory(body)]),
        );
        updateCategories(chat, ...sidebar, patches);
        return [...patches.keys()];
    };

    api.get(path, c => {
        const found = getCategories(chat, ...sidebarOf(c));
        return c.json({categories: found, order: found.map(({id}) => id)});
    });
    api.post(path, async c => {
        const body = await readRecord(c);
        const draft = {display_name: text(body, 'display_name'), channel_ids: readChannelIds(body)};
        return c.json(createCategory(chat, ...sidebarOf(c), draft), 201);
    });
    api.put(path, async c => c.json(update(c, await readRecords(c))));

    api.get(`${path}/order`, c => c.json(getCategories(chat, ...sidebarOf(c)).map(({id}) => id)));
    api.put(`${path}/order`, async c => {
        const order = await readTexts(c);
        orderCategories(chat, ...sidebarOf(c), order);
        return c.json(order);
    });

    api.get(`${path}/:category_id`, c => c.json(getCategory(chat, ...sidebarOf(c), c.req.param('category_id'))));
    api.put(`${path}/:category_id`, async c => {
        const body = {...(await readRecord(c)), id: c.req.param('category_id')};
        return c.json(update(c, [body])[0]);
    });
    api.delete(`${path}/:category_id`, c => {
        const sidebar = sidebarOf(c);
        deleteCategory(chat, sidebar[0], getCategory(chat, ...sidebar, c.req.param('category_id') ?? ''));
        return done(c);
    });
};
