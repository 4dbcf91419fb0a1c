import {isRecord} from '@/utils/records';
import {isTable} from '@/utils/table';

/** How deep maps lie in the tree: the tree itself, its slices, their parts, the parts' maps. */
const MAP_LEVELS = 4;

const fields = new WeakMap<object, {key: string; text: string}>();

const entriesOf = (value: unknown): Iterable<[string, unknown]> | undefined =>
    isTable(value) || value instanceof Map ? value : isRecord(value) ? Object.entries(value) : undefined;

function writeField(key: string, value: unknown): string {
    try {
        return JSON.stringify({[key]: value}).slice(1, -1);
    } catch {
        // One value that refers to itself must not keep all the others from being written.
        return '';
    }
}

/** A field as it stands in a record's text; nothing for a value that JSON has no words for. */
function serializeField(key: string, value: unknown, levels: number): string {
    if (typeof value !== 'object' || value === null) {
        return writeField(key, value);
    }
    const known = fields.get(value);
    if (known?.key === key) {
        return known.text;
    }
    const text =
        levels && entriesOf(value)
            ? `${JSON.stringify(key)}:${serialize(value, levels)}`
            : writeField(key, value instanceof Set ? [...value] : value);
    fields.set(value, {key, text});
    return text;
}

/**
 * JSON text, with sets as lists. What the store holds never changes in place, so each record's text is kept beside it,
 * and a new text of the tree costs little more than joining these.
 */
export function serialize(value: unknown, levels = MAP_LEVELS): string | undefined {
    const entries = entriesOf(value);
    if (!entries) {
        return JSON.stringify(value);
    }
    let text = '';
    for (const [key, entry] of entries) {
        const field = serializeField(key, entry, levels - 1);
        if (field) {
            text += text ? `,${field}` : field;
        }
    }
    return `{${text}}`;
}
