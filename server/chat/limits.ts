import {ApiError} from './errors';

/*
 * The limits for what clients send. Without them, one client could block the server for all others, or make a channel
 * unreadable. `config.ts` has the limits that clients know: "MaxFileSize" and "MaxPostSize".
 */

export const MAX_BODY_BYTES = 1024 * 1024;
/** How deep objects and lists can be nested in a body or a websocket message. Forms of apps need about ten levels. */
export const MAX_DEPTH = 20;

/** For lists of records in a body. Lists of ids can be longer. */
export const MAX_RECORDS = 1000;

/** For websocket messages. The longest one is the offer of a call, of which browsers send about 10 kB. */
export const MAX_MESSAGE_BYTES = 256 * 1024;
export const MAX_INFLATED_OFFER_BYTES = 200_000;
/** For websocket messages before the login, which contain only a token. */
export const MAX_LOGIN_BYTES = 1024;

/** The connections of a user, including those that can still be resumed. Beyond it, the oldest one ends. */
export const MAX_CONNECTIONS = 50;
/** For events that a client has not received yet. Beyond it, the connection is closed, and the client can resume it. */
export const MAX_UNSENT_BYTES = 8 * 1024 * 1024;

/** As RFC 2046 says. Searching a form for a much longer one takes seconds. */
export const MAX_BOUNDARY_LENGTH = 70;
/** A form for ten files has 21 parts. */
export const MAX_FORM_PARTS = 50;
export const MAX_PART_HEADER_BYTES = 8192;
/** Larger files are stored without a preview, and can't be pictures of users. Phones usually take up to 50 megapixels. */
export const MAX_PREVIEWED_PIXELS = 64 * 1024 * 1024;

/** For all files and emojis of a user, because the server keeps them in memory. */
export const MAX_UPLOADED_BYTES = 1024 * 1024 * 1024;
export const MAX_FILES_PER_POST = 10;
/** For the JSON of a post's props. */
export const MAX_PROPS_LENGTH = 8000;
/** Any number of users can add the same emoji. */
export const MAX_EMOJIS_PER_POST = 50;

export const MAX_SEARCH_TERMS = 50;

/** For the fields of users' settings that are objects, such as "notify_props". */
export const MAX_MAP_FIELDS = 50;
/** For texts whose names are not in `MAX_LENGTHS`. */
const MAX_TEXT_LENGTH = 1000;
const MAX_MESSAGE_LENGTH = 20_000;
const MAX_LENGTHS = new Map([
    ['name', 64],
    ['display_name', 64],
    ['purpose', 250],
    ['description', 250],
    ['header', 1024],

    ['email', 128],
    ['first_name', 64],
    ['last_name', 64],
    ['nickname', 64],
    ['position', 128],
    ['text', 100],

    ['message', MAX_MESSAGE_LENGTH],
    ['command', MAX_MESSAGE_LENGTH],
    ['raw_command', MAX_MESSAGE_LENGTH],
    ['auto_responder_message', MAX_MESSAGE_LENGTH],
    ['url', MAX_MESSAGE_LENGTH],
    ['value', MAX_MESSAGE_LENGTH],
    ['device_id', 4000],
]);

const createLimitError = (message: string): ApiError => new ApiError(400, 'api.context.limit.app_error', message);

/** Throws if a text is too long for the field with this name. */
export function assertLength(name: string, text: string): void {
    const limit = MAX_LENGTHS.get(name) ?? MAX_TEXT_LENGTH;
    if (text.length > limit) {
        throw createLimitError(`"${name}" is too long: it may have at most ${limit} characters.`);
    }
}

/** Throws if there are more of something than the limit allows. */
export function assertCount(name: string, count: number, limit: number): void {
    if (count > limit) {
        throw createLimitError(`Too many ${name}: at most ${limit} are allowed.`);
    }
}

const isDeeperThan = (value: unknown, depth: number): boolean =>
    typeof value === 'object' &&
    value !== null &&
    (depth === 0 || Object.values(value).some(inner => isDeeperThan(inner, depth - 1)));

/** Throws if objects or lists are nested too deeply. Functions that walk through them would run out of stack. */
export function assertStructure(value: unknown): void {
    if (isDeeperThan(value, MAX_DEPTH)) {
        throw createLimitError(`The data is nested too deeply: at most ${MAX_DEPTH} levels are allowed.`);
    }
}
