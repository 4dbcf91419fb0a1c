import {sameContent} from '@/utils/records';
import {isTable, type Lookup} from '@/utils/table';

interface Input {
    value: unknown;
    /** Whether the next value says the same, as far as it was read. */
    isUnchanged: (next: unknown) => boolean;
}

function hasEntries(table: Lookup<unknown>, entries: Map<string, unknown>): boolean {
    for (const [key, entry] of entries) {
        if (table.get(key) !== entry) {
            return false;
        }
    }
    return true;
}

/** A table is handed on as a look-up that takes note of what is read. It cannot be listed: types say `Lookup`. */
function watch(input: unknown): Input {
    if (!isTable(input)) {
        return {value: input, isUnchanged: next => Object.is(next, input)};
    }
    let table = input;
    const read = new Map<string, unknown>();
    const lookup: Lookup<unknown> = {
        get: key => {
            const entry = table.get(key);
            read.set(key, entry);
            return entry;
        },
    };
    return {
        value: lookup,
        isUnchanged: next => {
            if (next !== table && isTable(next) && hasEntries(next, read)) {
                table = next;
            }
            return next === table;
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
