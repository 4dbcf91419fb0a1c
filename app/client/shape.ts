import {isRecord} from '@/utils/records';

/**
 * Reads a part of an answer into the form that the app relies on, and fails for one that has quite another. Servers leave
 * out what is empty, or call it "null".
 */
export type Shape<T> = (value: unknown) => T;

const isMissing = (value: unknown): boolean => value === null || value === undefined;

function refuse(wanted: string): never {
    throw new TypeError(`There is something else where ${wanted} belongs.`);
}

/** What a record can't do without. */
export const id: Shape<string> = value => (typeof value === 'string' && value ? value : refuse('an id'));

export const text: Shape<string> = value => {
    const read = isMissing(value) ? '' : value;
    return typeof read === 'string' ? read : refuse('a text');
};

/** Fields that are not named stay as they are. */
export const record =
    <T extends object>(fields: {[K in keyof T]?: Shape<NonNullable<T[K]>>} = {}): Shape<T> =>
    value => {
        if (!isRecord(value)) {
            return refuse('a record');
        }
        const changed = Object.entries(fields as Record<string, Shape<unknown>>).flatMap(([name, shape]) => {
            const read = shape(value[name]);
            return read === value[name] ? [] : [[name, read]];
        });
        return (changed.length ? {...value, ...Object.fromEntries(changed)} : value) as T;
    };

/** One damaged entry doesn't keep the others away. */
function readEach<T, Entry>(entries: T[], read: (entry: T) => Entry): Entry[] {
    return entries.flatMap(entry => {
        try {
            return [read(entry)];
        } catch {
            return [];
        }
    });
}

export const list =
    <T>(item: Shape<T>): Shape<T[]> =>
    value => {
        if (isMissing(value)) {
            return [];
        }
        return Array.isArray(value) ? readEach(value, item) : refuse('a list');
    };

export const table =
    <T>(entry: Shape<T>): Shape<Record<string, T>> =>
    value => {
        const entries = isMissing(value) ? [] : isRecord(value) ? Object.entries(value) : refuse('a table');
        return Object.fromEntries(readEach(entries, ([key, part]) => [key, entry(part)]));
    };
