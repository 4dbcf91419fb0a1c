/*
 * Checks that a value split into parts comes back unchanged, and that a change yields few parts to
 * write. The parts pass through JSON text and are sorted by name, which imitates storage. The
 * tests build on the cache that joining fills, because comparing relies on it to know the parts on
 * the device.
 */
import {expect, it} from 'vitest';
import {immutableMap} from '@/utils/immutable_map';
import {findChangedParts, joinParts, serialize} from './parts';

/**
 * Steps of 7 put the keys out of numeric order: id0, id7, id14. A count divisible by 7 would
 * repeat keys and give fewer entries.
 */
const entries = (count: number, change = (index: number): unknown => ({index})) =>
    Object.fromEntries(Array.from({length: count}, (_, index) => [`id${(index * 7) % count}`, change(index)]));

/** Splits a value into parts and joins them, as if it was stored and read. */
const restore = (document: unknown) =>
    joinParts(
        new Map(
            [...findChangedParts(undefined, document).changed]
                .sort()
                .map(([path, part]) => [path, JSON.parse(serialize(part) ?? '')]),
        ),
    );

it.each([
    ['nothing', {}],
    ['text', 'text'],
    ['fields', {app: {version: '1'}, errors: [], views: {channel: {drafts: {town: {draft: 'Hi'}}, loading: false}}}],
    ['a long record', {entities: {channels: {channels: entries(300)}}}],
])('joins the parts of a split value: %s', (_, document) => {
    // Compares texts because `toEqual` ignores the order of keys.
    expect(JSON.stringify(restore(document))).toBe(JSON.stringify(document));
});

it('finds the changed parts of long maps and records', () => {
    const users = immutableMap(entries(5000));
    const channels = entries(300);
    const before = {entities: {users: {profiles: users}, channels: {channels}}};
    const after = {
        entities: {
            users: {profiles: users.set('id7', {index: 'new'})},
            channels: {channels: {...channels, id7: {index: 'new'}}},
        },
    };
    const changed = [...findChangedParts(before, after).changed];
    expect(changed.map(([path]) => path.split(' ')[0])).toEqual([
        'entities/users/profiles',
        'entities/channels/channels',
    ]);
    // One of 64 parts holds about 78 of the 5000 users, and a record's part holds 4 entries.
    expect(changed.reduce((size, [, part]) => size + (serialize(part)?.length ?? 0), 0)).toBeLessThan(10_000);
});

it.each([
    ['a record', (content: Record<string, unknown>) => content],
    ['a large map', immutableMap<unknown>],
])('replaces parts that an earlier version of the app split in another way: %s', (_, make) => {
    // Part 0063 also contains id0 and id1. If it stayed, it would be joined last and overwrite
    // "Ada" and "Carl" with 0 and 13.
    const stored = new Map<string, unknown>([
        ['entities/users/profiles 0000', {id0: 'Ada', id1: 'Ben'}],
        ['entities/users/profiles 0001', {}],
        ['entities/users/profiles 0063', entries(30, index => index)],
    ]);
    const content = {...entries(30, index => index), id0: 'Ada', id1: 'Carl'};
    const {changed, dropped} = findChangedParts(joinParts(stored), {entities: {users: {profiles: make(content)}}});
    for (const path of dropped) {
        stored.delete(path);
    }
    for (const [path, part] of changed) {
        stored.set(path, JSON.parse(serialize(part) ?? ''));
    }
    expect(joinParts(new Map([...stored].sort()))).toEqual({entities: {users: {profiles: content}}});
});

it('finds a changed order of the entries', () => {
    const inOrder = (...ids: string[]) => ({
        entities: {channelCategories: {byId: Object.fromEntries(ids.map(id => [id, id]))}},
    });
    expect(findChangedParts(inOrder('a', 'b'), inOrder('b', 'a')).changed.size).toBe(1);
    // The two trees are different objects, so this passes only because the contents of their parts
    // are compared.
    expect(findChangedParts(inOrder('a', 'b'), inOrder('a', 'b')).changed.size).toBe(0);
});
