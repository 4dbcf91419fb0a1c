import {put} from './records';

export type SetsById = Record<string, Set<string>>;

/** Converts a set to a list, because JSON has no sets. Returns other values unchanged. */
export const setToList = (value: unknown): unknown => (value instanceof Set ? [...value] : value);

/* Immutable updates of sets. If nothing changes, the functions return the same set. */

export function addToSet(set: Set<string>, ids: readonly string[]): Set<string> {
    const added = ids.filter(id => !set.has(id));
    return added.length ? new Set([...set, ...added]) : set;
}

export function removeFromSet(set: Set<string>, ids: readonly string[]): Set<string> {
    if (!ids.some(id => set.has(id))) {
        return set;
    }
    const next = new Set(set);
    for (const id of ids) {
        next.delete(id);
    }
    return next;
}

/** Adds ids to the set under a key. Creates the set if it is missing, even without ids. */
export const addMembers = (sets: SetsById, key: string, ids: readonly string[]): SetsById =>
    put(sets, key, addToSet(sets[key] ?? new Set(), ids));

/** Removes ids from the set under a key. A missing set becomes an empty one. */
export const removeMembers = (sets: SetsById, key: string, ids: readonly string[]): SetsById =>
    put(sets, key, removeFromSet(sets[key] ?? new Set(), ids));

/** Removes an id from all sets. */
export const removeEverywhere = (sets: SetsById, id: string): SetsById =>
    Object.keys(sets).reduce((next, key) => removeMembers(next, key, [id]), sets);
