import {hashCode} from '@/utils/hash_code';
import {perKey} from '@/utils/per_key';
import {isRecord} from '@/utils/records';
import {isTable} from '@/utils/table';

/** A document in parts that are written each by itself, under the paths at which they stand in it. */
export type Parts = Map<string, unknown>;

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

/** What the store holds never changes in place, so that it is taken apart once. */
const known = new WeakMap<object, unknown[]>();

function sharesOf(value: unknown): unknown[] {
    if (typeof value !== 'object' || value === null) {
        return [value];
    }
    const shares = known.get(value) ?? share(value);
    known.set(value, shares);
    return shares;
}

/** The names of the shares at a path. All parts together are a thousand, at each write, so names are made once. */
const namesAt = perKey((_path: string): string[] => []);

/** The names of fields, down to those that are parts, are plain words. A value without fields is one part. */
export function split(value: unknown, path = '', levels = LEVELS, parts: Parts = new Map()): Parts {
    const fields = levels && isRecord(value) ? Object.entries(value) : [];
    for (const [name, field] of fields) {
        split(field, path ? `${path}/${name}` : name, levels - 1, parts);
    }
    if (!fields.length) {
        const shares = sharesOf(value);
        const names = namesAt(path);
        shares.forEach((part, index) => {
            // Storage hands the parts back in the order of their names.
            names[index] ??= `${path} ${String(index).padStart(4, '0')}`;
            parts.set(shares.length > 1 ? names[index] : path, part);
        });
    }
    return parts;
}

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
export function isSamePart(a: unknown, b: unknown): boolean {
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
