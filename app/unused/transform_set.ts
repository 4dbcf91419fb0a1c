import {isRecord, mapValues} from '@/utils/records';
import {setToList} from '@/utils/sets';

const listToSet = (value: unknown): unknown => (Array.isArray(value) ? new Set(value) : value);

/**
 * Copies a slice and converts the sets in some of its fields to lists, or back if `toLists` is false. Such a field is a
 * set or a record of sets.
 */
export function transformSet(slice: object, fields: readonly string[], toLists = true): Record<string, unknown> {
    const convert = toLists ? setToList : listToSet;
    const convertField = (value: unknown) => (isRecord(value) ? mapValues(value, convert) : convert(value));
    const entries = Object.entries(slice);
    return Object.fromEntries(
        entries.map(([name, value]) => [name, fields.includes(name) ? convertField(value) : value]),
    );
}
