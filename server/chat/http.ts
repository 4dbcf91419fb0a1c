import type {Context, Hono} from 'hono';
import {bodyLimit} from 'hono/body-limit';
import type {Chat} from './chat';
import {maxFileSize} from './config';
import type {SessionRow, StoredFile, UserRow} from './db';
import {ApiError, invalidParam} from './errors';

/** What a route finds on a request that came with a good session. */
export interface Env {
    Variables: {session: SessionRow; user: UserRow};
}

export type Api = Hono<Env>;
export type Ctx = Context<Env>;

/** One resource's routes, laid on the API below "/api/v4". */
export type Routes = (api: Api, chat: Chat) => void;

export type Fields = Record<string, unknown>;

export const isRecord = (value: unknown): value is Fields =>
    typeof value === 'object' && value !== null && !Array.isArray(value);

const MAX_BODY_BYTES = 1024 * 1024;

/** Refuses a body that exceeds the limit before it is read into memory. */
export async function limitBody(c: Ctx, maxSize = MAX_BODY_BYTES): Promise<void> {
    const onError = () => {
        // The rest of the body stays unread, so the connection can't carry another request.
        c.header('Connection', 'close');
        throw new ApiError(413, 'api.context.request_body_too_large.app_error', 'The request body is too large.');
    };
    await bodyLimit({maxSize, onError})(c, async () => undefined);
}

async function readJson(c: Ctx): Promise<unknown> {
    await limitBody(c);
    return c.req.json();
}

/** The request's JSON object. Its fields are not validated yet. */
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
    return body;
}

/** The request's list of ids or names. */
export async function readTexts(c: Ctx): Promise<string[]> {
    const body = await readJson(c);
    if (!Array.isArray(body) || !body.every(item => typeof item === 'string')) {
        throw invalidParam('list');
    }
    return body;
}

/** A text field, empty when it is missing. */
export function text(record: Fields, name: string): string {
    const value = record[name] ?? '';
    if (typeof value !== 'string') {
        throw invalidParam(name);
    }
    return value;
}

/** A field that is itself a record of texts. */
export function textMap(record: Fields, name: string): Record<string, string> {
    const map = record[name];
    if (!isRecord(map)) {
        throw invalidParam(name);
    }
    return Object.fromEntries(Object.keys(map).map(key => [key, String(map[key] ?? '')]));
}

export const flag = (c: Ctx, name: string): boolean => c.req.query(name) === 'true';

const count = (value: string | undefined, fallback: number): number => {
    const number = Number(value ?? fallback);
    return Number.isInteger(number) && number >= 0 ? number : fallback;
};

export const pageOf = (c: Ctx) => ({
    page: count(c.req.query('page'), 0),
    size: count(c.req.query('per_page'), 60),
});

/** The part of a list that the query's "page" and "per_page" ask for. */
export function paged<T>(c: Ctx, items: readonly T[]): T[] {
    const {page, size} = pageOf(c);
    return items.slice(page * size, (page + 1) * size);
}

/** The user that the path names as ":user_id", where "me" is whoever asks. */
export function userIdOf(c: Ctx): string {
    const id = c.req.param('user_id') ?? 'me';
    return id === 'me' ? c.get('user').id : id;
}

/** A stored file as it is. */
export function sendStored(c: Ctx, {content, type}: StoredFile, changedAt: number): Response {
    c.header('Content-Type', type);
    c.header('X-Content-Type-Options', 'nosniff');
    c.header('Last-Modified', new Date(changedAt).toUTCString());
    return c.body(Uint8Array.from(content));
}

/** Room for a form's other fields and boundaries beside its file. */
const FORM_OVERHEAD_BYTES = 64 * 1024;

/** Refuses a form whose file exceeds the configured size while it is still arriving. */
export const limitUpload = (c: Ctx, {db}: Chat) => limitBody(c, maxFileSize(db.config) + FORM_OVERHEAD_BYTES);

/** The picture in a form's "image" field. Vector pictures can hold scripts and are refused. */
export async function readPicture(c: Ctx, chat: Chat): Promise<StoredFile> {
    await limitUpload(c, chat);
    const {image} = await c.req.parseBody().catch(() => {
        throw invalidParam('form');
    });
    if (!(image instanceof File) || !/^image\/(bmp|gif|jpe?g|png|webp)$/.test(image.type)) {
        throw invalidParam('image');
    }
    return {content: new Uint8Array(await image.arrayBuffer()), type: image.type};
}

/** What the app expects of an operation that has nothing to tell. */
export const done = (c: Ctx) => c.json({status: 'OK'});
