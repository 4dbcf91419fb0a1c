export type ById<T> = Record<string, T>;

/*
 * Immutable updates of records and lists. Each function returns a changed copy. If nothing changes, it returns the same
 * object, so that selectors don't run again.
 */

/** Copies a record. The same as a spread, but ten times faster where records have many different shapes. */
export const copy = <T extends object>(record: T): T => Object.assign({}, record);

/** Sets the entry under a key. */
export function put<T>(map: Record<string, T>, key: string, value: NoInfer<T>): Record<string, T> {
    if (map[key] === value && key in map) {
        return map;
    }
    const next = copy(map);
    next[key] = value;
    return next;
}

/** Sets some fields of a record. */
export function merge<T extends object>(record: T, change: Partial<T>): T {
    const fields = Object.keys(change) as Array<keyof T>;
    return fields.every(field => field in record && record[field] === change[field])
        ? record
        : Object.assign(copy(record), change);
}

/** Sets some fields of an entry, computed from the entry. Does nothing without an entry. */
export function update<T extends object>(
    map: Record<string, T>,
    key: string,
    change: (stored: T) => Partial<T>,
): Record<string, T> {
    const stored = map[key];
    return stored ? put(map, key, merge(stored, change(stored))) : map;
}

/** Sets some fields of an entry. Does nothing without an entry. */
export const patch = <T extends object>(
    map: Record<string, T>,
    key: string,
    change: Partial<NoInfer<T>>,
): Record<string, T> => update(map, key, () => change);

/** Removes entries. */
export function drop<T>(map: Record<string, T>, ...keys: string[]): Record<string, T> {
    const present = keys.filter(key => key in map);
    if (!present.length) {
        return map;
    }
    const next = copy(map);
    for (const key of present) {
        delete next[key];
    }
    return next;
}

/** Sets entries, and removes those whose new value is undefined. */
export const putOrDrop = <T>(map: Record<string, T>, changes: Record<string, T | undefined> = {}): Record<string, T> =>
    Object.entries(changes).reduce(
        (next, [key, value]) => (value === undefined ? drop(next, key) : put(next, key, value)),
        map,
    );

/** Whether two records or lists have identical values, as a shallow comparison. */
export function sameFields(a: unknown, b: unknown): boolean {
    if (Object.is(a, b)) {
        return true;
    }
    if (!a || !b || typeof a !== 'object' || typeof b !== 'object') {
        return false;
    }
    const keys = Object.keys(a);
    return (
        keys.length === Object.keys(b).length &&
        keys.every(key => key in b && Object.is((a as never)[key], (b as never)[key]))
    );
}

/** Returns the fields of a record that differ from those of another one. */
export const getChanges = <T extends object>(record: T, before: Partial<T>): Partial<T> =>
    Object.fromEntries(
        Object.entries(record).filter(([name, value]) => value !== before[name as keyof T]),
    ) as Partial<T>;

/** Whether two values of records and lists are equal, as a deep comparison. */
export function sameContent(a: unknown, b: unknown): boolean {
    if (Object.is(a, b)) {
        return true;
    }
    if (Array.isArray(a) && Array.isArray(b)) {
        return a.length === b.length && a.every((item, index) => sameContent(item, b[index]));
    }
    if (!isRecord(a) || !isRecord(b)) {
        return false;
    }
    const fields = Object.keys(a);
    return (
        fields.length === Object.keys(b).length && fields.every(field => field in b && sameContent(a[field], b[field]))
    );
}

/** Changes each entry with a function. */
export function mapValues<T>(map: Record<string, T>, change: (value: T, key: string) => T): Record<string, T> {
    let next = map;
    for (const [key, value] of Object.entries(map)) {
        const changed = change(value, key);
        if (changed !== value) {
            next = next === map ? copy(map) : next;
            next[key] = changed;
        }
    }
    return next;
}

/**
 * Sets many entries, each under the key that `keyOf` returns. An entry that is equal to the stored one is skipped,
 * because servers often send the same data again.
 */
export function putAll<T>(map: Record<string, T>, list: readonly T[], keyOf: (item: T) => string): Record<string, T> {
    const next = copy(map);
    let changed = false;
    for (const item of list) {
        const key = keyOf(item);
        if (!(key in next && sameContent(next[key], item))) {
            next[key] = item;
            changed = true;
        }
    }
    return changed ? next : map;
}

export function groupBy<T, Key>(list: readonly T[], keyOf: (item: T) => Key): Map<Key, T[]> {
    const groups = new Map<Key, T[]>();
    for (const item of list) {
        const key = keyOf(item);
        const group = groups.get(key);
        if (group) {
            group.push(item);
        } else {
            groups.set(key, [item]);
        }
    }
    return groups;
}

export const byId = (record: {id: string}) => record.id;

/** Filters a list. Returns the same list if all items pass. */
export function keep<T>(list: T[], test: (item: T) => boolean): T[] {
    const kept = list.filter(test);
    return kept.length === list.length ? list : kept;
}

export const removeItem = <T>(list: T[], ...items: T[]): T[] => keep(list, item => !items.includes(item));

/** Removes the items from the list, and then inserts them at an index. Always returns a new list. */
export const insertMultipleWithoutDuplicates = <T>(list: T[], items: T[], index: number): T[] =>
    removeItem(list, ...items).toSpliced(index, 0, ...new Set(items));

/** Removes an item from the list, and then inserts it at an index. Always returns a new list. */
export const insertWithoutDuplicates = <T>(list: T[], item: T, index: number): T[] =>
    insertMultipleWithoutDuplicates(list, [item], index);

/** Adds an item at the end, unless the list contains it. */
export function withItem<T>(list: T[], item: T): T[] {
    return list.includes(item) ? list : [...list, item];
}

/** Adds the items that the list doesn't contain at the end. */
export function union<T>(list: T[], items: readonly T[]): T[] {
    const members = new Set(list);
    const added = items.filter(item => !members.has(item) && members.add(item));
    return added.length ? [...list, ...added] : list;
}

/** Whether a value is a plain object, not a list, a set, a table or an instance of a class. */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
    typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;
