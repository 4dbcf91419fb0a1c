/*
 * Finds at most one error for a field's value, as a message id with optional values that the
 * caller turns into text. Empty values are settled first, by whether the field needs an answer;
 * the format and then the minimum length of a text follow.
 */
import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';
import {isValidUrl} from '@/model/links';
import {isEmail} from '@/utils/email';
import {type FieldSpec, type FieldValue, isInput, type TextType} from './fields';

interface Message {
    id: MessageId;
    values?: TextValues;
}

/**
 * `Number` turns blank text into 0, so that is ruled out first. "-" gives NaN, which isn't finite.
 */
const isNumber = (text: string) => text.trim() !== '' && Number.isFinite(Number(text));

/** The validator and error message of each text type. */
const VALIDATORS: Partial<Record<TextType, [isValid: (text: string) => boolean, message: MessageId]>> = {
    email: [isEmail, 'password_send.error'],
    number: [isNumber, 'form.error.number'],
    url: [isValidUrl, 'mobile.server_url.invalid_format'],
};

const isEmpty = (value: FieldValue): boolean =>
    value === null || value === '' || (typeof value === 'object' && 'length' in value && !value.length);

/** Returns the error for an invalid value, or undefined. A required switch can be off. */
export function checkDialogElementForError(field: FieldSpec, value: FieldValue): Message | undefined {
    if (isEmpty(value)) {
        // Returning here keeps the format and length checks away from an optional text that was
        // left blank.
        return field.optional || field.disabled || !isInput(field) ? undefined : {id: 'form.error.required'};
    }
    if (field.type === 'text' && typeof value === 'string') {
        const {subtype, minLength = 0} = field;
        const [isValid, id] = VALIDATORS[subtype] ?? [];
        // Types without a validator, such as "tel", have no `id` and go straight on to the length
        // check.
        if (id && !isValid?.(value)) {
            return {id};
        }
        return value.length < minLength ? {id: 'form.error.too_short', values: {minLength}} : undefined;
    }
    return undefined;
}
