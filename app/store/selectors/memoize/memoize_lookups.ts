import {isImmutableMap, type Keys, type Pickable} from '@/utils/immutable_map';
import {sameContent} from '@/utils/records';

interface Input {
    value: unknown;
    /** Whether the entries that were read are the same in the next value. */
    isUnchanged: (next: unknown) => boolean;
}

/**
 * Wraps a table in a lookup that records the keys that are read. The lookup can't be listed; see the types `Lookup` and
 * `Pickable`.
 */
function trackReads(input: unknown): Input {
    if (!isImmutableMap(input)) {
        return {value: input, isUnchanged: next => Object.is(next, input)};
    }
    let table = input;
    const read = new Set<string>();
    const picked: Keys[] = [read];
    const lookup: Pickable<unknown> = {
        get: key => {
            read.add(key);
            return table.get(key);
        },
        pick: keys => {
            picked.push(keys);
            return table.pick(keys);
        },
    };
    return {
        value: lookup,
        isUnchanged: next => {
            if (next === table) {
                return true;
            }
            const isSame = isImmutableMap(next) && picked.every(keys => next.isSameAt(keys, table));
            table = isSame ? next : table;
            return isSame;
        },
    };
}

/**
 * Remembers the last result. A table counts as unchanged while the entries that were read from it are the same, so an
 * unrelated new post does not cause a recomputation.
 */
export function memoizeLookups<F extends (...inputs: never[]) => unknown>(combine: F) {
    let inputs: Input[] | undefined;
    let result: unknown;
    return ((...next: Parameters<F>) => {
        if (!inputs?.every((input, index) => input.isUnchanged(next[index]))) {
            inputs = next.map(trackReads);
            const made = combine(...(inputs.map(({value}) => value) as Parameters<F>));
            result = sameContent(result, made) ? result : made;
        }
        return result;
    }) as F;
}
