import {isRecord} from '@/utils/records';

/**
 * Checks a part of a response and returns it in the type that the app expects. Throws a `TypeError` for another type.
 * Missing lists, tables and texts become empty ones, because servers leave them out or send `null`.
 */
export type Shape<T> = (value: unknown) => T;

const isMissing = (value: unknown): boolean => value === null || value === undefined;

function fail(expected: string): never {
    throw new TypeError(`Expected ${expected}.`);
}

/** Accepts only a text that is not empty. */
export const id: Shape<string> = value => (typeof value === 'string' && value ? value : fail('an id'));

/** Accepts a text, and turns a missing one into an empty text. */
export const text: Shape<string> = value => {
    const read = isMissing(value) ? '' : value;
    return typeof read === 'string' ? read : fail('a text');
};

/** Accepts a number, and turns a missing one into 0. */
export const number: Shape<number> = value => {
    const read = isMissing(value) ? 0 : value;
    return typeof read === 'number' ? read : fail('a number');
};

/** Characters that can reverse the text behind them. */
const DIRECTION_MARKS = /[\u202a-\u202e\u2066-\u2069]/g;

/**
 * Accepts any value, and turns all but texts into an empty text. For names that are only displayed. Removes direction
 * marks, which would make a name look like another one, and garble the sentences that contain it. A name of nothing
 * else stays, because the sidebar has no rows for channels without a name.
 */
export const label: Shape<string> = value =>
    typeof value === 'string' ? value.replace(DIRECTION_MARKS, '') || value : '';

/** Accepts any value, and turns a missing or invalid one into undefined. */
export const optional =
    <T>(shape: Shape<T>): Shape<T | undefined> =>
    value => {
        try {
            return isMissing(value) ? undefined : shape(value);
        } catch {
            return undefined;
        }
    };

/** Turns a missing value into undefined. Unlike `optional`, throws for an invalid one. */
export const ifPresent =
    <T>(shape: Shape<T>): Shape<T | undefined> =>
    value =>
        isMissing(value) ? undefined : shape(value);

/** Checks the given fields of a record. Other fields are returned unchanged. */
export const record =
    <T extends object>(fields: {[K in keyof T]?: Shape<T[K]>} = {}): Shape<T> =>
    value => {
        if (!isRecord(value)) {
            return fail('a record');
        }
        const changed = Object.entries(fields as Record<string, Shape<unknown>>).flatMap(([name, shape]) => {
            const read = shape(value[name]);
            return read === value[name] ? [] : [[name, read]];
        });
        return (changed.length ? {...value, ...Object.fromEntries(changed)} : value) as T;
    };

/** Reads the valid entries and skips the others. */
function readEach<T, Entry>(entries: T[], read: (entry: T) => Entry): Entry[] {
    return entries.flatMap(entry => {
        try {
            return [read(entry)];
        } catch {
            return [];
        }
    });
}

/** Checks the entries of a list, and skips invalid ones. */
export const list =
    <T>(item: Shape<T>): Shape<T[]> =>
    value => {
        if (isMissing(value)) {
            return [];
        }
        return Array.isArray(value) ? readEach(value, item) : fail('a list');
    };

/** Checks the entries of a list, and skips missing ones. Unlike `list`, throws for an invalid one. */
export const strictList =
    <T>(item: Shape<T>): Shape<T[]> =>
    value => {
        const entries = isMissing(value) ? [] : value;
        return Array.isArray(entries) ? entries.filter(entry => !isMissing(entry)).map(item) : fail('a list');
    };

/** Checks the values of a record with arbitrary keys, and skips invalid ones. */
export const table =
    <T>(entry: Shape<T>): Shape<Record<string, T>> =>
    value => {
        const entries = isMissing(value) ? [] : isRecord(value) ? Object.entries(value) : fail('a table');
        return Object.fromEntries(readEach(entries, ([key, part]) => [key, entry(part)]));
    };
