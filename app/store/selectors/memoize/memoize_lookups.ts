import {isImmutableMap, type Keys, type Pickable} from '@/utils/immutable_map';
import {sameContent} from '@/utils/records';

interface Input {
    value: unknown;
    /** Whether the next value says the same, as far as it was read. */
    isUnchanged: (next: unknown) => boolean;
}

/** A table is handed on as a look-up that takes note of what is read. It cannot be listed: types say `Lookup`, or `Pickable`. */
function watch(input: unknown): Input {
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
 * Remembers the last result. A table counts as unchanged while the entries that were looked up in it are the same, so
 * that a new post does not make anew what was made of others.
 */
export function memoizeLookups<F extends (...inputs: never[]) => unknown>(combine: F) {
    let inputs: Input[] | undefined;
    let result: unknown;
    return ((...next: Parameters<F>) => {
        if (!inputs?.every((input, index) => input.isUnchanged(next[index]))) {
            inputs = next.map(watch);
            const made = combine(...(inputs.map(({value}) => value) as Parameters<F>));
            result = sameContent(result, made) ? result : made;
        }
        return result;
    }) as F;
}
