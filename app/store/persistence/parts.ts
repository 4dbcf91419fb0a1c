import {hashCode} from '@/utils/hash_code';
import {perKey} from '@/utils/per_key';
import {groupBy, isRecord} from '@/utils/records';
import {isTable} from '@/utils/table';

/** Parts of a document, which are written each by itself, under the paths at which they stand in it. */
export type Parts = Map<string, unknown>;
/** The same, field by field: there are a thousand parts, of which most belong to fields that did not change. */
export type Fields = Map<string, Parts>;

/** How deep fields lie that are parts of their own: a tree's slices, what they are made of, the fields of that. */
const LEVELS = 3;
/**
 * Tables with more entries than this are spread over as many parts, by their keys. Thousands of people come to parts of
 * less than 64 kB each: browsers keep what is longer in files, which take ten times as long to read.
 */
const SPREAD = 64;
/** Records have an order, so they are cut into runs of as many entries. */
const RUN = 16;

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
        (_, index) => new Map(entries.slice(index * RUN, (index + 1) * RUN)),
    );

function share(value: unknown): unknown[] {
    if (value instanceof Map || isTable(value)) {
        return value.size > SPREAD ? spread(value) : [value];
    }
    const entries = isRecord(value) ? Object.entries(value) : [];
    return entries.length > RUN ? cut(entries) : [value];
}

/** What the store holds never changes in place, so that a field is taken apart once. */
const knownAt = perKey((_path: string) => new WeakMap<object, Parts>());

function partsOf(value: unknown, path: string): Parts {
    const isKept = typeof value === 'object' && value !== null;
    const known = isKept && knownAt(path).get(value);
    if (known) {
        return known;
    }
    const shares = share(value);
    // Storage hands the parts back in the order of their names.
    const nameOf = (index: number) => (shares.length > 1 ? `${path} ${String(index).padStart(4, '0')}` : path);
    const parts = new Map(shares.map((part, index) => [nameOf(index), part]));
    if (isKept) {
        knownAt(path).set(value, parts);
    }
    return parts;
}

/** The names of fields, down to those that are parts, are plain words. A value without fields is one part. */
export function split(value: unknown, path = '', levels = LEVELS, found: Fields = new Map()): Fields {
    const fields = levels && isRecord(value) ? Object.entries(value) : [];
    for (const [name, field] of fields) {
        split(field, path ? `${path}/${name}` : name, levels - 1, found);
    }
    if (!fields.length) {
        found.set(path, partsOf(value, path));
    }
    return found;
}

const fieldOf = (path: string) => path.split(' ')[0] ?? '';

/** The fields of a document that was read in parts. */
export const group = (parts: Parts): Fields =>
    new Map([...groupBy([...parts], ([path]) => fieldOf(path))].map(([field, found]) => [field, new Map(found)]));

/** Puts together what `split` took apart and JSON has been through. */
export function join(parts: Parts): unknown {
    const document: Record<string, unknown> = {};
    for (const [route, part] of parts) {
        const [path = '', share] = route.split(' ');
        const names = path.split('/');
        const last = names.pop() ?? '';
        const place = names.reduce((record, name) => {
            record[name] ??= {};
            return record[name] as Record<string, unknown>;
        }, document);
        place[last] = share ? Object.assign(place[last] ?? {}, part) : part;
    }
    return parts.has('') ? document[''] : document;
}

/** What a value is made of: sets count as lists, tables and maps as records. */
function entriesOf(value: unknown): Array<[unknown, unknown]> | undefined {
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
    return before.every(([key, entry], index) => {
        const [otherKey, other] = after[index] ?? [];
        return key === otherKey && isSamePart(entry, other);
    });
}

const NO_PARTS: Parts = new Map();

/** What has to be written for one document to take the place of another, and the paths that it no longer has. */
export function compare(before: Fields, after: Fields): {changed: Parts; dropped: string[]} {
    const changed: Parts = new Map();
    const dropped: string[] = [];
    for (const field of new Set([...before.keys(), ...after.keys()])) {
        const old = before.get(field) ?? NO_PARTS;
        const current = after.get(field) ?? NO_PARTS;
        if (old !== current) {
            for (const [path, part] of current) {
                if (!(old.has(path) && isSamePart(old.get(path), part))) {
                    changed.set(path, part);
                }
            }
            dropped.push(...[...old.keys()].filter(path => !current.has(path)));
        }
    }
    return {changed, dropped};
}

const listOf = (value: unknown) => (value instanceof Set ? [...value] : value);

/** JSON, with sets as lists and maps as records; nothing for what JSON has no words for. */
export function toText(part: unknown): string | undefined {
    const isMap = part instanceof Map || isTable(part) || isRecord(part);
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
