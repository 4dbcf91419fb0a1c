import {isImmutableMap, placeOf} from '@/utils/immutable_map';
import {memoize} from '@/utils/memoize';
import {groupBy, isRecord} from '@/utils/records';

/** Parts of a document, which are written each by itself, under the paths at which they stand in it. */
export type Parts = Map<string, unknown>;

/** How deep fields lie that are parts of their own: a tree's slices, what they are made of, the fields of that. */
export const LEVELS = 3;
/** What has more entries is taken apart, so that a change of one costs little: browsers take long texts slowly. */
const FEW = 4;
/**
 * Tables are spread over so many parts, by their keys. Thousands of people come to parts of less than 64 kB each: browsers
 * keep what is longer in files, which take ten times as long to read.
 */
const SPREAD = 64;

/** Several entries: their keys, and their values in the same order. */
class Entries {
    constructor(
        readonly keys: unknown[],
        readonly values: unknown[],
    ) {}
}

/** Parts of a value by their numbers. */
type Shares = Map<number, unknown>;

/** Storage hands the parts back in the order of their names. */
const nameOf = (path: string, number: number) => `${path} ${String(number).padStart(4, '0')}`;

function spread(table: Iterable<[string, unknown]>): Shares {
    const shares = new Map<number, Map<string, unknown>>();
    for (const [key, entry] of table) {
        const place = placeOf(key, SPREAD);
        const share = shares.get(place) ?? new Map<string, unknown>();
        shares.set(place, share.set(key, entry));
    }
    return shares;
}

function runAt({keys, values}: Entries, number: number): Entries {
    const place = [number * FEW, (number + 1) * FEW];
    return new Entries(keys.slice(...place), values.slice(...place));
}

/** Records have an order, so they are cut into runs of a few entries. */
const cut = (entries: Entries): Shares =>
    new Map(
        Array.from({length: Math.ceil(entries.keys.length / FEW)}, (_, number) => [number, runAt(entries, number)]),
    );

const listEntries = (record: Record<string, unknown>) => new Entries(Object.keys(record), Object.values(record));

/** What a value is made of: sets count as lists, tables and maps as records. */
function entriesOf(value: unknown): Entries | undefined {
    if (value instanceof Entries) {
        return value;
    }
    if (Array.isArray(value)) {
        return new Entries([], value);
    }
    if (value instanceof Set) {
        return new Entries([], [...value]);
    }
    if (value instanceof Map || isImmutableMap(value)) {
        return new Entries([...value.keys()], [...value.values()]);
    }
    return isRecord(value) ? listEntries(value) : undefined;
}

/** Nothing for what is one part. */
function share(value: unknown): Shares | undefined {
    if (value instanceof Map || isImmutableMap(value)) {
        return value.size > FEW ? spread(value) : undefined;
    }
    const entries = isRecord(value) && listEntries(value);
    return entries && entries.keys.length > FEW ? cut(entries) : undefined;
}

const NO_PARTS: Parts = new Map();

/**
 * What the store holds never changes in place, so that a table is taken apart once. Of what was read from the device, it
 * tells the parts that are there, which the next write may have to drop.
 */
const knownAt = memoize((_path: string) => new WeakMap<object, Parts>());

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

function partsOf(value: unknown, path: string): Parts {
    if (value === undefined) {
        return NO_PARTS;
    }
    const known = isObject(value) && knownAt(path).get(value);
    if (known) {
        return known;
    }
    const parts: Parts = new Map();
    share(value)?.forEach((part, number) => {
        parts.set(nameOf(path, number), part);
    });
    if (!parts.size) {
        parts.set(path, value);
    }
    if (isObject(value) && !isRecord(value)) {
        knownAt(path).set(value, parts);
    }
    return parts;
}

/** Puts together what was taken apart and has been through JSON since. */
export function join(parts: Parts): unknown {
    const document: Record<string, unknown> = {};
    for (const [path, found] of groupBy([...parts], ([route]) => route.split(' ')[0] ?? '')) {
        const names = path.split('/');
        const last = names.pop() ?? '';
        const place = names.reduce((record, name) => {
            record[name] ??= {};
            return record[name] as Record<string, unknown>;
        }, document);
        const shares = found.map(([, part]) => part);
        const value = shares.length > 1 ? Object.assign({}, ...shares) : shares[0];
        if (isObject(value)) {
            knownAt(path).set(value, new Map(found));
        }
        place[last] = value;
    }
    return parts.has('') ? document[''] : document;
}

/** With each post this runs over hundreds of entries. Most are the same object, which is quickly seen. */
function isSameList(a: unknown[], b: unknown[]): boolean {
    if (a.length !== b.length) {
        return false;
    }
    for (let index = 0; index < a.length; index += 1) {
        if (a[index] !== b[index] && !isSamePart(a[index], b[index])) {
            return false;
        }
    }
    return true;
}

/** Whether two parts come to the same text. */
function isSamePart(a: unknown, b: unknown): boolean {
    if (Object.is(a, b)) {
        return true;
    }
    const before = entriesOf(a);
    const after = entriesOf(b);
    return (
        before !== undefined &&
        after !== undefined &&
        isSameList(before.keys, after.keys) &&
        isSameList(before.values, after.values)
    );
}

/** What has to be written for one document to take the place of another, and the paths that it no longer has. */
export interface Changes {
    changed: Parts;
    dropped: string[];
}

function compareParts(before: Parts, after: Parts, {changed, dropped}: Changes): void {
    for (const [path, part] of after) {
        if (!(before.has(path) && isSamePart(before.get(path), part))) {
            changed.set(path, part);
        }
    }
    dropped.push(...[...before.keys()].filter(path => !after.has(path)));
}

/** What long records were made of when they were last compared. */
const listed = new WeakMap<object, Entries>();

/** Of a long record that has kept its keys, only those runs are taken apart in which something changed. */
function compareRuns(before: unknown, after: unknown, path: string, {changed}: Changes): boolean {
    if (!(isRecord(before) && isRecord(after)) || knownAt(path).has(before)) {
        return false;
    }
    const old = listed.get(before) ?? listEntries(before);
    const current = listEntries(after);
    if (current.keys.length <= FEW || !isSameList(old.keys, current.keys)) {
        return false;
    }
    listed.set(after, current);
    for (let index = 0; index < current.values.length; index += 1) {
        if (old.values[index] !== current.values[index] && !isSamePart(old.values[index], current.values[index])) {
            const number = Math.floor(index / FEW);
            changed.set(nameOf(path, number), runAt(current, number));
        }
    }
    return true;
}

/** A value without fields is one part, and so is what was a table before it went through JSON. */
const fieldsOf = (value: unknown, path: string, levels: number) =>
    levels && isRecord(value) && Object.keys(value).length && !knownAt(path).has(value) ? value : undefined;

/** Looks at what is not the same object: little of a document changes at a time. The names of its fields are plain words. */
export function compare(
    before: unknown,
    after: unknown,
    path = '',
    levels = LEVELS,
    changes: Changes = {changed: new Map(), dropped: []},
): Changes {
    if (before !== after) {
        const old = fieldsOf(before, path, levels);
        const current = fieldsOf(after, path, levels);
        if (!old && !current && compareRuns(before, after, path, changes)) {
            return changes;
        }
        const place = path && `${path}/`;
        for (const name of Object.keys(current ?? {})) {
            if (old?.[name] !== current?.[name]) {
                compare(old?.[name], current?.[name], place + name, levels - 1, changes);
            }
        }
        for (const name of Object.keys(old ?? {})) {
            if (!(current && name in current)) {
                compare(old?.[name], undefined, place + name, levels - 1, changes);
            }
        }
        if (!(old && current)) {
            compareParts(old ? NO_PARTS : partsOf(before, path), current ? NO_PARTS : partsOf(after, path), changes);
        }
    }
    return changes;
}

const listOf = (value: unknown) => (value instanceof Set ? [...value] : value);

/** Writes a part as JSON, sets as lists and maps as records. Returns nothing for a value that JSON can't hold. */
export function serialize(part: unknown): string | undefined {
    const isList = Array.isArray(part) || part instanceof Set;
    const entries = isList ? undefined : entriesOf(part);
    const plain = entries
        ? Object.fromEntries(entries.keys.map((key, index) => [key, listOf(entries.values[index])]))
        : listOf(part);
    try {
        return JSON.stringify(plain);
    } catch {
        // One value that refers to itself must not keep all the others from being written.
        return undefined;
    }
}
