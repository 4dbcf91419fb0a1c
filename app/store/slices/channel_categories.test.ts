/*
 * Checks that the key order of `byId` is the order in which categories are shown. Each test
 * replays actions through the reducer, mostly on top of the same three fetched categories, and
 * reads the resulting record. This works because objects keep string keys in insertion order, as
 * long as the ids don't look like integers.
 */
import {expect, it} from 'vitest';
import type {ChannelCategoryRecord} from '@/model/channels/types';
import type {TeamRecord} from '@/model/teams/types';
import type {ChannelCategoriesState} from '@/store/state';
import type {Action} from '../actions';
import {channelCategories} from './channel_categories';

const run = (...actions: Action[]) =>
    actions.reduce<ChannelCategoriesState | undefined>(channelCategories, undefined) as ChannelCategoriesState;

const category = (id: string, team_id = 't', fields: Partial<ChannelCategoryRecord> = {}) =>
    ({id, team_id, channel_ids: ['x', 'y'], ...fields}) as ChannelCategoryRecord;

const order = (teamId: string, ...ids: string[]): Action => ({
    type: 'RECEIVED_CATEGORY_ORDER',
    data: {teamId, order: ids},
});
/**
 * The categories must come first: an order for a team without stored categories leaves `byId`
 * unchanged.
 */
const fetched: Action[] = [
    {type: 'RECEIVED_CATEGORIES', data: [category('a'), category('b'), category('c')]},
    order('t', 'c', 'a', 'b'),
];

// An order rebuilds the record with other teams' categories first, so `d` comes last once `u` is
// ordered. An id that is not stored yet, such as `new`, gets a key with an undefined value, which
// holds its position until the category arrives.
it.each<[string, Action[], string[]]>([
    ['in the order of the server', [], ['c', 'a', 'b']],
    ['without a deleted one', [order('t', 'a', 'c')], ['a', 'c']],
    ['after another device has sorted the categories of another team', [order('u', 'd')], ['c', 'a', 'b']],
    [
        "beside another team's",
        [{type: 'RECEIVED_CATEGORIES', data: [category('d', 'u')]}, order('u', 'd')],
        ['c', 'a', 'b', 'd'],
    ],
    [
        'with a new one at its position in the order',
        [order('t', 'c', 'new', 'a', 'b'), {type: 'RECEIVED_CATEGORY', data: category('new')}],
        ['c', 'new', 'a', 'b'],
    ],
    ['until the team is left', [{type: 'LEAVE_TEAM', data: {id: 't'} as TeamRecord}], []],
])('shows the categories %s', (_, actions, expected) => {
    expect(Object.keys(run(...fetched, ...actions).byId)).toEqual(expected);
});

it('keeps a category collapsed when it is fetched again', () => {
    // The second fetch has no `collapsed` field, so merging it over the stored record changes the
    // name and leaves the flag.
    const {byId} = run(
        ...fetched,
        {type: 'RECEIVED_CATEGORY', data: category('a', 't', {collapsed: true})},
        {type: 'RECEIVED_CATEGORIES', data: [category('a', 't', {display_name: 'New'})]},
    );
    expect(byId.a).toMatchObject({collapsed: true, display_name: 'New'});
});

it('removes a left channel from every category', () => {
    const {byId} = run(...fetched, {type: 'LEAVE_CHANNEL', data: {id: 'x'}});
    expect(Object.values(byId).map(record => record?.channel_ids)).toEqual([['y'], ['y'], ['y']]);
});
