import {put} from './records';

export type SetsById = Record<string, Set<string>>;

/* Changes to sets that hand back the same set when nothing changed. */

export function including(set: Set<string>, ids: readonly string[]): Set<string> {
    const added = ids.filter(id => !set.has(id));
    return added.length ? new Set([...set, ...added]) : set;
}

export function excluding(set: Set<string>, ids: readonly string[]): Set<string> {
    if (!ids.some(id => set.has(id))) {
        return set;
    }
    const next = new Set(set);
    for (const id of ids) {
        next.delete(id);
    }
    return next;
}

export const addMembers = (sets: SetsById, key: string, ids: readonly string[]): SetsById =>
    put(sets, key, including(sets[key] ?? new Set(), ids));

export const removeMembers = (sets: SetsById, key: string, ids: readonly string[]): SetsById =>
    put(sets, key, excluding(sets[key] ?? new Set(), ids));

export const removeEverywhere = (sets: SetsById, id: string): SetsById =>
    Object.keys(sets).reduce((next, key) => removeMembers(next, key, [id]), sets);
