import {isRecord} from './records';

/** An error as plain data: its name, message, stack and own fields. */
export type SerializedError = Record<string, unknown> & {message?: string; server_error_id?: string};

const MAX_DEPTH = 4;

/**
 * Converts a value to plain data. An error's fields can contain anything, even DOM elements and circular references.
 */
function toPlainData(value: unknown, depth = 0): unknown {
    if (typeof value === 'function') {
        return undefined;
    }
    if (typeof value !== 'object' || value === null) {
        return typeof value === 'bigint' ? String(value) : value;
    }
    if (depth === MAX_DEPTH || !(value instanceof Error || Array.isArray(value) || isRecord(value))) {
        return String(value);
    }
    if (Array.isArray(value)) {
        return value.map(item => toPlainData(item, depth + 1));
    }
    const fields = new Set([...(value instanceof Error ? ['name', 'message', 'stack'] : []), ...Object.keys(value)]);
    return Object.fromEntries([...fields].map(field => [field, toPlainData(value[field as never], depth + 1)]));
}

/** Converts an error to plain data that can be stored and sent. */
export const serializeError = (error: unknown): SerializedError =>
    error instanceof Error || isRecord(error) ? (toPlainData(error) as SerializedError) : {message: String(error)};

/** An error with a text for the user: `intl` holds the id of the translation, the English text and its values. */
export class FormattedError extends Error {
    readonly intl: {id: string; defaultMessage: string; values: Record<string, string | number>};

    constructor(id: string, defaultMessage: string, values: Record<string, string | number> = {}) {
        super(defaultMessage);
        this.intl = {id, defaultMessage, values};
    }
}
