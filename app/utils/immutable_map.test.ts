/*
 * Checks `ImmutableMap` against a plain `Map` that goes through the same changes. The long test
 * compares content, size and earlier versions, and the table below it checks that a change without
 * effect returns the very same object.
 */
import {expect, test} from 'vitest';
import {dropWhere, ImmutableMap, immutableMap} from './immutable_map';

const toRecord = (entries: ImmutableMap<number>) => Object.fromEntries(entries);

test('has the same content as a plain map, and leaves earlier versions unchanged', () => {
    const model = new Map<string, number>();
    let current = immutableMap<number>();
    const earlier: Array<[ImmutableMap<number>, Record<string, number>]> = [];
    const findHundreds = ImmutableMap.finder<number>(value => value % 100 === 0);
    for (let step = 0; step < 6000; step += 1) {
        // The squares make keys come back, so entries are also replaced and deleted: step 1 sets
        // "key 1", and step 4998 deletes it.
        const key = `key ${(step * step) % 4999}`;
        if (step % 3) {
            model.set(key, step);
            current = current.set(key, step);
        } else {
            model.delete(key);
            current = current.delete(key);
        }
        if (step % 1500 === 0) {
            // Both sides are sorted, so the test doesn't depend on the order in which the finder
            // returns values.
            expect(findHundreds(current).sort()).toEqual([...model.values()].filter(value => value % 100 === 0).sort());
            // Saved before the batch below, with a copy of the model, so that a batch that wrote
            // into the old map would show at the end.
            earlier.push([current, Object.fromEntries(model)]);
            current = current.withMutations(next => {
                // "one" is set and deleted within the batch, so the model only needs "two"
                // afterwards.
                next.set('one', step).set('two', step).delete('one');
                expect([next.get('two'), next.has('one')]).toEqual([step, false]);
            });
            model.set('two', step);
        }
    }
    expect(toRecord(current)).toEqual(Object.fromEntries(model));
    expect(current.size).toBe(model.size);
    for (const [before, content] of earlier) {
        expect(toRecord(before)).toEqual(content);
    }
});

test.each<[string, (entries: ImmutableMap<number>) => ImmutableMap<number>]>([
    ['setting the same value', entries => entries.set('a', 1)],
    ['deleting a missing key', entries => entries.delete('b')],
    ['an update that changes nothing', entries => entries.update('b', 0, value => value)],
    ['dropping nothing', entries => dropWhere(entries, value => value > 1)],
])('returns the same map after %s', (_, change) => {
    const entries = immutableMap({a: 1});
    // `toBe` compares identity, so an equal copy would fail.
    expect(change(entries)).toBe(entries);
});
