import {isImmutableMap, placeOf} from '@/utils/immutable_map';
import {groupBy, isRecord, sameContent} from '@/utils/records';
import {setToList} from '@/utils/sets';

/*
 * The state is stored in parts, so that a change rewrites only a few of them. A part's name is the path of a field,
 * such as "entities/posts/posts". Long values have several parts with numbers: "entities/posts/posts 0012".
 */

/** Part name to JSON value. */
export type Parts = Map<string, unknown>;

/** The number of names in the path of a part. Deeper fields are not stored separately. */
const MAX_PATH_DEPTH = 3;
/** Maps and records with more entries are split, because browsers are slow to store long texts. */
const MAX_ENTRIES_PER_PART = 4;
/**
 * Keeps each part below 64 kB with thousands of users. Browsers store longer texts as files, and read them ten times
 * slower (measured).
 */
const PARTS_PER_MAP = 64;

const toRecord = (entries: Array<[string, unknown]>) =>
    Object.fromEntries(entries.map(([key, value]) => [key, setToList(value)]));

/** Splits maps by the hash of their keys. Splits records after every few entries, which keeps their order. */
function splitIntoParts(value: unknown): Parts {
    const isMap = value instanceof Map || isImmutableMap(value);
    if (!isMap && !isRecord(value)) {
        return new Map([['', setToList(value)]]);
    }
    const entries: Array<[string, unknown]> = isMap ? [...value] : Object.entries(value);
    if (entries.length <= MAX_ENTRIES_PER_PART) {
        return new Map([['', toRecord(entries)]]);
    }
    let index = 0;
    const groups = groupBy(entries, ([key]) =>
        isMap ? placeOf(key, PARTS_PER_MAP) : Math.floor(index++ / MAX_ENTRIES_PER_PART),
    );
    // Storage returns the parts in the order of their names.
    return new Map([...groups].map(([number, group]) => [` ${String(number).padStart(4, '0')}`, toRecord(group)]));
}

/**
 * Caches the parts of each value, by the end of their names: "" or " 0012". Values in the store are immutable, so
 * each is split only once. For a value that was read from the device, these are the parts on the device.
 */
const knownParts = new WeakMap<object, Parts>();

function getParts(value: unknown): Parts {
    if (typeof value !== 'object' || value === null) {
        return new Map(value === undefined ? [] : [['', value]]);
    }
    const parts = knownParts.get(value) ?? splitIntoParts(value);
    knownParts.set(value, parts);
    return parts;
}

/** Returns the value if its fields are stored separately. Maps are not: they become records when they are read. */
const getSeparateFields = (value: unknown, levels: number) =>
    levels && isRecord(value) && Object.keys(value).length && !knownParts.has(value) ? value : undefined;

/** Finds the fields that are not the same object before and after a change. */
function* findChangedFields(
    before: unknown,
    after: unknown,
    path = '',
    levels = MAX_PATH_DEPTH,
): Generator<[path: string, before: unknown, after: unknown]> {
    if (before === after) {
        return;
    }
    const oldFields = getSeparateFields(before, levels);
    const newFields = getSeparateFields(after, levels);
    for (const name of Object.keys({...oldFields, ...newFields})) {
        yield* findChangedFields(oldFields?.[name], newFields?.[name], path ? `${path}/${name}` : name, levels - 1);
    }
    if (!oldFields || !newFields) {
        yield [path, oldFields ? undefined : before, newFields ? undefined : after];
    }
}

/** Whether two parts have the same content in the same order. Records of categories and channels are ordered. */
const isSamePart = (a: unknown, b: unknown): boolean =>
    sameContent(a, b) && (!isRecord(a) || !isRecord(b) || sameContent(Object.keys(a), Object.keys(b)));

/** Returns the parts to write and the names of those to delete, so that `after` replaces `before` on the device. */
export function findChangedParts(before: unknown, after: unknown): {changed: Parts; dropped: string[]} {
    const changed: Parts = new Map();
    const dropped: string[] = [];
    for (const [path, oldField, newField] of findChangedFields(before, after)) {
        const [oldParts, newParts] = [getParts(oldField), getParts(newField)];
        for (const [end, part] of newParts) {
            if (!oldParts.has(end) || !isSamePart(oldParts.get(end), part)) {
                changed.set(path + end, part);
            }
        }
        dropped.push(...[...oldParts.keys()].filter(end => !newParts.has(end)).map(end => path + end));
    }
    return {changed, dropped};
}

/** Joins stored parts to one value of plain JSON. `revive` turns its records and lists back into maps and sets. */
export function joinParts(parts: Parts): unknown {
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

/** Returns a part as JSON text. Undefined if it can't be converted. */
export function serialize(part: unknown): string | undefined {
    try {
        return JSON.stringify(part);
    } catch {
        // A circular value must not prevent the others from being stored.
        return undefined;
    }
}
