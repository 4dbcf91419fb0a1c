import {isRecord} from './records';

/** An error's name, message, stack and own fields: what can be stored and sent. */
export type SerializedError = Record<string, unknown> & {message?: string; server_error_id?: string};

const MAX_DEPTH = 4;

/** Errors of scripts can carry anything, pages and loops included. */
function plain(value: unknown, depth = 0): unknown {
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
        return value.map(item => plain(item, depth + 1));
    }
    const fields = new Set([...(value instanceof Error ? ['name', 'message', 'stack'] : []), ...Object.keys(value)]);
    return Object.fromEntries([...fields].map(field => [field, plain(value[field as never], depth + 1)]));
}

export const serializeError = (error: unknown): SerializedError =>
    error instanceof Error || isRecord(error) ? (plain(error) as SerializedError) : {message: String(error)};

/** A failure that the app found itself, with a text for the user. */
export class FormattedError extends Error {
    readonly intl: {id: string; defaultMessage: string; values: Record<string, string | number>};

    constructor(id: string, defaultMessage: string, values: Record<string, string | number> = {}) {
        super(defaultMessage);
        this.intl = {id, defaultMessage, values};
    }
}
