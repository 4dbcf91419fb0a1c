import {expect, it} from 'vitest';
import {table} from '@/utils/table';
import {compare, join, toText} from './parts';

const entries = (count: number, change = (index: number): unknown => ({index})) =>
    Object.fromEntries(Array.from({length: count}, (_, index) => [`id${(index * 7) % count}`, change(index)]));

/** What storage makes of a document. */
const restore = (document: unknown) =>
    join(
        new Map(
            [...compare(undefined, document).changed]
                .sort()
                .map(([path, part]) => [path, JSON.parse(toText(part) ?? '')]),
        ),
    );

it.each([
    ['nothing', {}],
    ['text', 'text'],
    ['fields', {app: {version: '1'}, errors: [], views: {channel: {drafts: {town: {draft: 'Hi'}}, loading: false}}}],
    ['a long record', {entities: {channels: {channels: entries(300)}}}],
])('puts together what it took apart: %s', (_, document) => {
    expect(JSON.stringify(restore(document))).toBe(JSON.stringify(document));
});

it('finds one change among many entries', () => {
    const users = table(entries(5000));
    const channels = entries(300);
    const before = {entities: {users: {profiles: users}, channels: {channels}}};
    const after = {
        entities: {
            users: {profiles: users.set('id7', {index: 'new'})},
            channels: {channels: {...channels, id7: {index: 'new'}}},
        },
    };
    const changed = [...compare(before, after).changed];
    expect(changed.map(([path]) => path.split(' ')[0])).toEqual([
        'entities/users/profiles',
        'entities/channels/channels',
    ]);
    expect(changed.reduce((size, [, part]) => size + (toText(part)?.length ?? 0), 0)).toBeLessThan(10_000);
});
