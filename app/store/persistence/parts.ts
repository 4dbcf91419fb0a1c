import {hashCode} from '@/utils/hash_code';
import {perKey} from '@/utils/per_key';
import {groupBy, isRecord} from '@/utils/records';
import {isTable} from '@/utils/table';

/** Parts of a document, which are written each by itself, under the paths at which they stand in it. */
export type Parts = Map<string, unknown>;

/** How deep fields lie that are parts of their own: a tree's slices, what they are made of, the fields of that. */
export const LEVELS = 3;
/**
 * Tables with more entries than this are spread over as many parts, by their keys. Thousands of people come to parts of
 * less than 64 kB each: browsers keep what is longer in files, which take ten times as long to read.
 */
const SPREAD = 64;
/** Records have an order, so they are cut into runs of as many entries. */
const RUN = 16;

class Run {
    constructor(readonly entries: Array<[string, unknown]>) {}
}

function spread(table: Iterable<[string, unknown]>): unknown[] {
    const shares = Array.from({length: SPREAD}, () => new Map<string, unknown>());
    for (const [key, entry] of table) {
        shares[hashCode(key) & (SPREAD - 1)]?.set(key, entry);
    }
    return shares;
}

const cut = (entries: Array<[string, unknown]>): unknown[] =>
    Array.from(
        {length: Math.ceil(entries.length / RUN)},
        (_, index) => new Run(entries.slice(index * RUN, (index + 1) * RUN)),
    );

function share(value: unknown): unknown[] {
    if (value instanceof Map || isTable(value)) {
        return value.size > SPREAD ? spread(value) : [value];
    }
    const entries = isRecord(value) ? Object.entries(value) : [];
    return entries.length > RUN ? cut(entries) : [value];
}

const NO_PARTS: Parts = new Map();

/**
 * What the store holds never changes in place, so that a field is taken apart once. Of what was read from the device, it
 * tells the parts that are there, which the next write may have to drop.
 */
const knownAt = perKey((_path: string) => new WeakMap<object, Parts>());

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

function partsOf(value: unknown, path: string): Parts {
    if (value === undefined) {
        return NO_PARTS;
    }
    const known = isObject(value) && knownAt(path).get(value);
    if (known) {
        return known;
    }
    const shares = share(value);
    // Storage hands the parts back in the order of their names.
    const nameOf = (index: number) => (shares.length > 1 ? `${path} ${String(index).padStart(4, '0')}` : path);
    const parts = new Map(shares.map((part, index) => [nameOf(index), part]));
    if (isObject(value)) {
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

/** What a value is made of: sets count as lists, tables and maps as records. */
function entriesOf(value: unknown): Array<[unknown, unknown]> | undefined {
    if (value instanceof Run) {
        return value.entries;
    }
    if (value instanceof Set || Array.isArray(value)) {
        return Array.from(value, (item, index) => [index, item]);
    }
    return value instanceof Map || isTable(value) ? [...value] : isRecord(value) ? Object.entries(value) : undefined;
}

/** Whether two parts come to the same text. Most of what they hold is the same object, which is quickly seen. */
function isSamePart(a: unknown, b: unknown): boolean {
    if (Object.is(a, b)) {
        return true;
    }
    const before = entriesOf(a);
    const after = entriesOf(b);
    if (!before || before.length !== after?.length) {
        return false;
    }
    // With each post this runs over hundreds of entries: taking each apart by a pattern would leave much to clean up.
    return before.every((entry, index) => {
        const other = after[index];
        return entry[0] === other?.[0] && isSamePart(entry[1], other?.[1]);
    });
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
        const place = path && `${path}/`;
        for (const name of Object.keys(current ?? {})) {
            compare(old?.[name], current?.[name], place + name, levels - 1, changes);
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

/** JSON, with sets as lists and maps as records; nothing for what JSON has no words for. */
export function toText(part: unknown): string | undefined {
    const isMap = part instanceof Run || part instanceof Map || isTable(part) || isRecord(part);
    const plain = isMap
        ? Object.fromEntries((entriesOf(part) ?? []).map(([key, entry]) => [key, listOf(entry)]))
        : part;
    try {
        return JSON.stringify(listOf(plain));
    } catch {
        // One value that refers to itself must not keep all the others from being written.
        return undefined;
    }
}
