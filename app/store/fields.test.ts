/*
 * Checks which listeners `findListeners` picks after a change of state, given what a selector has
 * read through `select`. Each test adds a spy to the fields that were noted, then compares two
 * states. The spies are never called: what counts is whether they are in the set found. The first
 * table reads slices directly, and the later tests mostly use `lookUp` for single entries.
 */
import {expect, it, vi} from 'vitest';
import {immutableMap} from '@/utils/immutable_map';
import {channel} from '../../test/support/channels';
import {createTree, type Field, lookUp} from './fields';
import {initialState} from './initial_state';
import {createSelector} from './selectors/memoize/create';
import type {GlobalState} from './state';

const {entities, views} = initialState;
const withChannel = {...entities, channels: {...entities.channels, channels: {town: channel('town')}}};

// `'town' in typing` is noted at the field of `town`, whether or not that entry exists, and
// `Object.keys` at the map itself, so both hear of an entry that comes later.
it.each<[read: string, selector: (state: GlobalState) => unknown, next: Partial<GlobalState>, isHeard: boolean]>([
    ['a field', state => state.entities.channels.channels.town, {entities: withChannel}, true],
    ['another field', state => state.entities.channels.currentChannelId, {entities: withChannel}, false],
    ['another slice', state => state.views.search, {entities: withChannel}, false],
    ['a part without slices', state => state.device.isTablet, {device: {...initialState.device, isTablet: true}}, true],
    [
        'an entry of a map',
        ({entities: {typing}}) => 'town' in typing && typing.town?.ada,
        {entities: {...entities, typing: {town: {ada: 1}}}},
        true,
    ],
    [
        'the names in a map',
        state => Object.keys(state.entities.typing),
        {entities: {...entities, typing: {town: {}}}},
        true,
    ],
    [
        'all of a slice',
        state => ({...state.views.team}),
        {views: {...views, team: {...views.team, lastTeamId: 't'}}},
        true,
    ],
])('hears of what it has read: %s', (_, selector, next, isHeard) => {
    const tree = createTree();
    const listener = vi.fn();
    const select = (state: GlobalState) =>
        tree.select(state, selector, {note: (field: Field) => field.listeners.add(listener)});
    expect(select(initialState)).toEqual(selector(initialState));
    const state = {...initialState, ...next};
    const found = new Set<() => void>();
    tree.findListeners(initialState, state, found);
    expect(found.has(listener)).toBe(isHeard);
    // The tree keeps views of the records it has read. A second run on the same tree must replace
    // those whose record changed, or it would return old values.
    expect(select(state)).toEqual(selector(state));
});

/** One who listens to what a selector reads, and whether a change is told to them. */
function listen(tree: Field, state: GlobalState, selector: (state: GlobalState) => unknown) {
    const listener = vi.fn();
    tree.select(state, selector, {note: field => field.listeners.add(listener)});
    return (next: GlobalState) => {
        const found = new Set<() => void>();
        tree.findListeners(state, next, found);
        return found.has(listener);
    };
}

const withStatuses = (statuses: Record<string, string>): GlobalState => ({
    ...initialState,
    entities: {...entities, users: {...entities.users, statuses: immutableMap(statuses)}},
});
/**
 * `lookUp` notes the field of this one id. With `statuses.get(id)` the whole map would be noted,
 * and a change of any other status would be heard too.
 */
const statusOf = (state: GlobalState, id: string) => lookUp(state.entities.users, 'statuses', id);
const statuses = withStatuses({ada: 'away', bob: 'online'});

// Each `next` is compared with ada away and bob online. A lookup that finds nothing is noted as
// well, so eve is heard of when she comes. In the last case `size` stays 2, but reading the map
// itself notes it as a whole, and bob's change counts.
it.each<[what: string, selector: (state: GlobalState) => unknown, next: Record<string, string>, isHeard: boolean]>([
    ['changes', state => statusOf(state, 'ada'), {ada: 'dnd', bob: 'online'}, true],
    ['goes', state => statusOf(state, 'ada'), {bob: 'online'}, true],
    ['comes', state => statusOf(state, 'eve'), {ada: 'away', bob: 'online', eve: 'away'}, true],
    ['stands in for another', state => statusOf(state, 'eve') ?? statusOf(state, 'bob'), {ada: 'away'}, true],
    ['stays', state => statusOf(state, 'ada'), {ada: 'away', eve: 'away'}, false],
    ['stays in a list that was read', state => state.entities.users.statuses.size, {ada: 'away', bob: 'dnd'}, true],
])('hears of an entry that %s', (_, selector, next, isHeard) => {
    expect(listen(createTree(), statuses, selector)(withStatuses(next))).toBe(isHeard);
});

it('hears of an entry of a record, and of no other', () => {
    const tree = createTree();
    const state = {...initialState, entities: withChannel};
    const [town, village] = ['town', 'village'].map(id =>
        listen(tree, initialState, ({entities: {channels}}) => lookUp(channels, 'channels', id)),
    );
    expect([town?.(state), village?.(state)]).toEqual([true, false]);
});

it('hears of an entry that a shared selector remembers from somebody else', () => {
    const tree = createTree();
    const combine = vi.fn((status?: string) => ({status}));
    const selector = createSelector([(state: GlobalState) => statusOf(state, 'ada')], combine);
    // The second selection gets the remembered result, so `combine` runs once, yet its own
    // listener must still end up on ada's entry.
    const hears = [listen(tree, statuses, selector), listen(tree, statuses, selector)];
    expect(combine).toHaveBeenCalledOnce();
    expect(hears.map(hear => hear(withStatuses({ada: 'dnd'})))).toEqual([true, true]);
});

it('hears again of an entry that nobody listened to for a while', () => {
    const tree = createTree();
    // Nobody listens on ada's field after this, so the next `findListeners` removes it from the
    // tree. The lookup below has to create it anew.
    tree.select(statuses, state => statusOf(state, 'ada'), {note: () => undefined});
    const next = withStatuses({ada: 'dnd'});
    tree.findListeners(statuses, next, new Set());
    expect(listen(tree, next, state => statusOf(state, 'ada'))(statuses)).toBe(true);
});
