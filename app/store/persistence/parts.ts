import {isImmutableMap, placeOf} from '@/utils/immutable_map';
import {groupBy, isRecord, sameContent} from '@/utils/records';

/** The JSON values that a document is stored as, by path. Parts of a long value have a number after the path. */
export type Parts = Map<string, unknown>;

/** How deep the fields lie that are stored separately: "entities/posts/posts". */
const LEVELS = 3;
/** Longer maps and records are split, so that a change rewrites little: browsers are slow to store long texts. */
const MAX_ENTRIES = 4;
/** With thousands of people, each part is below 64 kB. Browsers store longer ones as files, and read them ten times slower. */
const MAP_PARTS = 64;

const withoutSet = (value: unknown) => (value instanceof Set ? [...value] : value);

const toRecord = (entries: Array<[string, unknown]>) =>
    Object.fromEntries(entries.map(([key, value]) => [key, withoutSet(value)]));

/** Splits maps by their keys, and records, which have an order, after every few entries. */
function split(value: unknown): Parts {
    const isMap = value instanceof Map || isImmutableMap(value);
    if (!isMap && !isRecord(value)) {
        return new Map([['', withoutSet(value)]]);
    }
    const entries: Array<[string, unknown]> = isMap ? [...value] : Object.entries(value);
    if (entries.length <= MAX_ENTRIES) {
        return new Map([['', toRecord(entries)]]);
    }
    let index = 0;
    const groups = groupBy(entries, ([key]) => (isMap ? placeOf(key, MAP_PARTS) : Math.floor(index++ / MAX_ENTRIES)));
    // Storage returns the parts in the order of their names.
    return new Map([...groups].map(([number, group]) => [` ${String(number).padStart(4, '0')}`, toRecord(group)]));
}

/**
 * The parts of each value, by the end of their names. Values in the store never change in place, so each is split once.
 * For a value that was read from the device, these are the parts that are stored there.
 */
const knownParts = new WeakMap<object, Parts>();

function partsOf(value: unknown): Parts {
    if (typeof value !== 'object' || value === null) {
        return new Map(value === undefined ? [] : [['', value]]);
    }
    const parts = knownParts.get(value) ?? split(value);
    knownParts.set(value, parts);
    return parts;
}

/** Returns a record whose fields are stored separately. A map that was read from the device is a record, but one field. */
const separateFields = (value: unknown, levels: number) =>
    levels && isRecord(value) && Object.keys(value).length && !knownParts.has(value) ? value : undefined;

/** Finds the stored fields that are not the same object in both documents. */
function* findChanges(
    before: unknown,
    after: unknown,
    path = '',
    levels = LEVELS,
): Generator<[path: string, before: unknown, after: unknown]> {
    if (before === after) {
        return;
    }
    const oldFields = separateFields(before, levels);
    const newFields = separateFields(after, levels);
    for (const name of Object.keys({...oldFields, ...newFields})) {
        yield* findChanges(oldFields?.[name], newFields?.[name], path ? `${path}/${name}` : name, levels - 1);
    }
    if (!oldFields || !newFields) {
        yield [path, oldFields ? undefined : before, newFields ? undefined : after];
    }
}

/** Whether two parts have the same JSON text. The order of categories and channels is that of their records. */
const isSamePart = (a: unknown, b: unknown): boolean =>
    sameContent(a, b) && (!isRecord(a) || !isRecord(b) || sameContent(Object.keys(a), Object.keys(b)));

/** Finds the parts to write and the names to remove for one document to replace another. */
export function compare(before: unknown, after: unknown): {changed: Parts; dropped: string[]} {
    const changed: Parts = new Map();
    const dropped: string[] = [];
    for (const [path, oldField, newField] of findChanges(before, after)) {
        const [oldParts, newParts] = [partsOf(oldField), partsOf(newField)];
        for (const [end, part] of newParts) {
            if (!oldParts.has(end) || !isSamePart(oldParts.get(end), part)) {
                changed.set(path + end, part);
            }
        }
        dropped.push(...[...oldParts.keys()].filter(end => !newParts.has(end)).map(end => path + end));
    }
    return {changed, dropped};
}

/** Builds the document from the parts that were stored. */
export function join(parts: Parts): unknown {
    const document: Record<string, unknown> = {};
    for (const [path, found] of groupBy([...parts], ([name]) => name.split(' ')[0] ?? '')) {
        const names = path.split('/');
        const last = names.pop() ?? '';
        const parent = names.reduce((record, name) => {
            record[name] ??= {};
            return record[name] as Record<string, unknown>;
        }, document);
        const values = found.map(([, part]) => part);
        const value = values.length > 1 ? Object.assign({}, ...values) : values[0];
        if (typeof value === 'object' && value !== null) {
            knownParts.set(value, new Map(found.map(([name, part]) => [name.slice(path.length), part])));
        }
        parent[last] = value;
    }
    return parts.has('') ? document[''] : document;
}

/** Returns nothing for a value that JSON can't express. */
export function serialize(part: unknown): string | undefined {
    try {
        return JSON.stringify(part);
    } catch {
        // One value that refers to itself must not keep the others from being stored.
        return undefined;
    }
}
