import {expect, it, vi} from 'vitest';
import {channel} from '../../test/support/channels';
import {createTree, type Field} from './fields';
import {initialState} from './initial_state';
import type {GlobalState} from './state';

const {entities, views} = initialState;
const withChannel = {...entities, channels: {...entities.channels, channels: {town: channel('town')}}};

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
    expect(select(state)).toEqual(selector(state));
});
