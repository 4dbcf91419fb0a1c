import type {Context, Hono} from 'hono';
import {bodyLimit} from 'hono/body-limit';
import {General} from '@/model/general';
import type {Chat} from './chat';
import {getMaxFileBytes} from './config';
import type {SessionRow, StoredFile, UserRow} from './db';
import {ApiError, invalidParam} from './errors';
import {countPixels} from './images';
import {
    assertCount,
    assertLength,
    assertStructure,
    MAX_BODY_BYTES,
    MAX_MAP_FIELDS,
    MAX_PREVIEWED_PIXELS,
    MAX_RECORDS,
    MAX_UPLOADED_BYTES,
} from './limits';
import {type Part, parseMultipart} from './multipart';

/** The variables that `authenticate` sets on a request. */
export interface Env {
    Variables: {session: SessionRow; user: UserRow};
}

export type Api = Hono<Env>;
export type Ctx = Context<Env>;

/** Adds the routes of one resource to the API. Their paths begin below its base path, which is mostly "/api/v4". */
export type Routes = (api: Api, chat: Chat) => void;

export type Fields = Record<string, unknown>;

export const isRecord = (value: unknown): value is Fields =>
    typeof value === 'object' && value !== null && !Array.isArray(value);

/** Refuses a body that exceeds the limit before it is read into memory. */
export async function limitBody(c: Ctx, maxSize = MAX_BODY_BYTES): Promise<void> {
    const onError = () => {
        // The rest of the body stays unread, so the connection can't carry another request.
        c.header('Connection', 'close');
        throw new ApiError(413, 'api.context.request_body_too_large.app_error', 'The request body is too large.');
    };
    if (c.req.header('Transfer-Encoding')) {
        // `bodyLimit` then copies the request, which throws for the host's requests: they only look like a `Request`.
        const {url, method, headers, body, signal} = c.req.raw;
        const options = {method, headers, body, signal, duplex: 'half'};
        c.req.raw = new Request(url, options);
    }
    await bodyLimit({maxSize, onError})(c, async () => undefined);
}

async function readJson(c: Ctx): Promise<unknown> {
    await limitBody(c);
    const body = await c.req.json();
    assertStructure(body);
    return body;
}

/** Reads the request's body as a JSON object, whose fields are not validated yet. */
export async function readRecord(c: Ctx): Promise<Fields> {
    const body = await readJson(c);
    if (!isRecord(body)) {
        throw invalidParam('object');
    }
    return body;
}

export async function readRecords(c: Ctx): Promise<Fields[]> {
    const body = await readJson(c);
    if (!Array.isArray(body) || !body.every(isRecord)) {
        throw invalidParam('list');
    }
    assertCount('items', body.length, MAX_RECORDS);
    return body;
}

/** Reads the request's body as a list of ids or names. */
export async function readTexts(c: Ctx): Promise<string[]> {
    const body = await readJson(c);
    if (!Array.isArray(body) || !body.every(item => typeof item === 'string')) {
        throw invalidParam('list');
    }
    return body;
}

/** Returns a text field of a record, or "" if it is missing. Throws if it is not a text, or too long. */
export function textField(record: Fields, name: string): string {
    const value = record[name] ?? '';
    if (typeof value !== 'string') {
        throw invalidParam(name);
    }
    assertLength(name, value);
    return value;
}

/**
 * Returns a field that is an object, with its values converted to texts. Throws if it is not an object, or too large.
 */
export function textMapField(record: Fields, name: string): Record<string, string> {
    const map = record[name];
    if (!isRecord(map)) {
        throw invalidParam(name);
    }
    const texts = Object.entries(map).map(([key, value]) => [key, String(value ?? '')] as const);
    assertCount(`fields in ${name}`, texts.length, MAX_MAP_FIELDS);
    for (const [key, text] of texts) {
        assertLength(key, text);
    }
    return Object.fromEntries(texts);
}

/** Whether the query has the parameter with the value "true". */
export const hasQueryFlag = (c: Ctx, name: string): boolean => c.req.query(name) === 'true';

const parseCount = (value: string | undefined, fallback: number): number => {
    const number = Number(value ?? fallback);
    return Number.isInteger(number) && number >= 0 ? number : fallback;
};

/** Reads the size of a page from the query. Larger pages than 200 are cut. */
export const readPageSize = (c: Ctx, name: string, fallback: number): number =>
    Math.min(parseCount(c.req.query(name), fallback), General.PAGE_SIZE_MAXIMUM);

/** Reads the query's "page" and "per_page", by default 0 and 60. */
export const readPaging = (c: Ctx) => ({
    page: parseCount(c.req.query('page'), 0),
    size: readPageSize(c, 'per_page', General.PAGE_SIZE_DEFAULT),
});

/** Returns the part of a list that the query asks for. */
export function paginate<T>(c: Ctx, items: readonly T[]): T[] {
    const {page, size} = readPaging(c);
    return items.slice(page * size, (page + 1) * size);
}

/** Reads the user's id from the path. "me", or a path without a user, stands for the signed-in user. */
export function userIdFromPath(c: Ctx): string {
    const id = c.req.param('user_id') ?? 'me';
    return id === 'me' ? c.get('user').id : id;
}

const SLICE_BYTES = 64 * 1024;

/** Streams a file in slices, without copying it. So clients that read slowly, or not at all, need hardly any memory. */
function streamContent(content: Uint8Array): ReadableStream {
    let start = 0;
    return new ReadableStream(
        {
            pull(controller) {
                if (start >= content.byteLength) {
                    controller.close();
                    return;
                }
                controller.enqueue(content.subarray(start, start + SLICE_BYTES));
                start += SLICE_BYTES;
            },
        },
        {highWaterMark: 0},
    );
}

/** Answers with the content of a stored file. */
export function sendStored(c: Ctx, {content, type}: StoredFile, changedAt: number): Response {
    c.header('Content-Type', type);
    c.header('X-Content-Type-Options', 'nosniff');
    c.header('Last-Modified', new Date(changedAt).toUTCString());
    c.header('Content-Length', String(content.byteLength));
    return c.body(streamContent(content));
}

/** The space for a form's other fields and boundaries beside its file. */
const FORM_OVERHEAD_BYTES = 64 * 1024;

/** The size of the forms that are arriving from each user. */
const arrivingBytes = new WeakMap<UserRow, number>();

/**
 * Reads a form. Refuses one with a file above the configured size, before the whole body has arrived, and also one that
 * exceeds the user's space together with others that are still arriving.
 */
export async function readForm(c: Ctx, {db}: Chat): Promise<Part[]> {
    const limit = getMaxFileBytes(db.config) + FORM_OVERHEAD_BYTES;
    const user = c.get('user');
    const size = Math.min(Number(c.req.header('Content-Length')) || limit, limit);
    const addArriving = (bytes: number) => arrivingBytes.set(user, (arrivingBytes.get(user) ?? 0) + bytes);
    assertCount('bytes in uploads', (arrivingBytes.get(user) ?? 0) + size, MAX_UPLOADED_BYTES);
    addArriving(size);
    try {
        // Reads the whole body if its size is unknown.
        await limitBody(c, limit);
        return parseMultipart(c.req.header('Content-Type'), Buffer.from(await c.req.arrayBuffer()));
    } finally {
        addArriving(-size);
    }
}

/**
 * Returns the picture in a form's "image" field. Refuses files that are no picture, and vector pictures, because
 * they can contain scripts. Also refuses very large ones, because each browser that shows them needs gigabytes.
 */
export async function getPicture(form: readonly Part[]): Promise<StoredFile> {
    const image = form.find(({name}) => name === 'image');
    if (!image || !/^image\/(bmp|gif|jpe?g|png|webp)$/.test(image.type)) {
        throw invalidParam('image');
    }
    const pixels = await countPixels(image.content);
    if (pixels === 0) {
        throw invalidParam('image');
    }
    assertCount('pixels in the picture', pixels, MAX_PREVIEWED_PIXELS);
    // A copy, which doesn't keep the rest of the form in memory.
    return {content: Uint8Array.from(image.content), type: image.type};
}

/** Answers an operation that has no result. */
export const sendOk = (c: Ctx) => c.json({status: 'OK'});
