import type {Choice} from '@/model/forms/fields';
import {isRecord} from '@/utils/records';

/** A card that an integration adds to its message. */
export interface MessageAttachmentRecord extends Record<(typeof ATTACHMENT_TEXTS)[number], string> {
    fields: AttachmentFieldRecord[];
    actions: PostActionRecord[];
}

export interface AttachmentFieldRecord {
    title: string;
    value: string;
    /** Two short fields share a row. */
    short: boolean;
}

/** A button or, with the type "select", a menu. */
export interface PostActionRecord extends Record<(typeof ACTION_TEXTS)[number], string> {
    disabled: boolean;
    options: Choice[];
}

const ATTACHMENT_TEXTS = [
    'color',
    'pretext',
    'author_name',
    'author_icon',
    'author_link',
    'title',
    'title_link',
    'thumb_url',
    'text',
    'footer',
    'footer_icon',
    'image_url',
] as const;

const ACTION_TEXTS = ['id', 'name', 'type', 'style', 'cookie', 'data_source', 'default_option'] as const;

const toText = (value: unknown): string =>
    typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean' ? String(value) : '';

const readTexts = <K extends string>(record: Record<string, unknown>, keys: readonly K[]) =>
    Object.fromEntries(keys.map(key => [key, toText(record[key])])) as Record<K, string>;

const readList = <T>(value: unknown, read: (record: Record<string, unknown>) => T): T[] =>
    Array.isArray(value) ? value.filter(isRecord).map(read) : [];

const readAction = (action: Record<string, unknown>): PostActionRecord => ({
    ...readTexts(action, ACTION_TEXTS),
    disabled: action.disabled === true,
    options: readList(action.options, option => readTexts(option, ['text', 'value'])),
});

/**
 * Converts the attachments of a message to records in which every field has a valid value, because the server doesn't
 * check them. Drops buttons and menus without an id or a name.
 */
export const readAttachments = (sent: unknown): MessageAttachmentRecord[] =>
    readList(sent, attachment => ({
        ...readTexts(attachment, ATTACHMENT_TEXTS),
        fields: readList(attachment.fields, field => ({
            ...readTexts(field, ['title', 'value']),
            short: field.short === true,
        })),
        actions: readList(attachment.actions, readAction).filter(({id, name}) => id && name),
    }));

/** Groups fields into rows. Two consecutive short fields share one. */
export function groupFieldsIntoRows(fields: readonly AttachmentFieldRecord[]): AttachmentFieldRecord[][] {
    const rows: AttachmentFieldRecord[][] = [];
    for (const field of fields) {
        const row = rows.at(-1);
        if (field.short && row?.length === 1 && row[0]?.short) {
            row.push(field);
        } else {
            rows.push([field]);
        }
    }
    return rows;
}
