import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';
import {isValidUrl} from '@/model/links';
import {isEmail} from '@/utils/email';
import {type FieldSpec, type FieldValue, isFilledIn, type TextType} from './fields';

interface Message {
    id: MessageId;
    values?: TextValues;
}

const isNumber = (text: string) => text.trim() !== '' && Number.isFinite(Number(text));

/** What texts of some types have to be, and what is said of others. */
const TYPES: Partial<Record<TextType, [isValid: (text: string) => boolean, message: MessageId]>> = {
    email: [isEmail, 'password_send.error'],
    number: [isNumber, 'form.error.number'],
    url: [isValidUrl, 'mobile.server_url.invalid_format'],
};

const isEmpty = (value: FieldValue): boolean =>
    value === null || value === '' || (typeof value === 'object' && 'length' in value && !value.length);

/** Says why a value can't be sent, if it can't. A switch that was never touched says no. */
export function checkDialogElementForError(field: FieldSpec, value: FieldValue): Message | undefined {
    if (isEmpty(value)) {
        return field.optional || field.disabled || !isFilledIn(field) ? undefined : {id: 'form.error.required'};
    }
    if (field.type === 'text' && typeof value === 'string') {
        const {subtype, minLength = 0} = field;
        const [isValid, id] = TYPES[subtype] ?? [];
        if (id && !isValid?.(value)) {
            return {id};
        }
        return value.length < minLength ? {id: 'form.error.too_short', values: {minLength}} : undefined;
    }
    return undefined;
}
