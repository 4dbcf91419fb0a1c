/*
 * Runs the field check over a table of specs and values, and compares the id of the returned
 * message with the last column, where undefined stands for an accepted value.
 */
import {expect, it} from 'vitest';
import {checkDialogElementForError} from './check_field';
import type {FieldSpec, FieldValue, TextType} from './fields';

const common = {name: 'it', value: null};
const text = (subtype: TextType, minLength?: number): FieldSpec => ({
    ...common,
    type: 'text',
    subtype,
    minLength,
    maxLength: 150,
});

// Optional or disabled fields may stay empty, and so may buttons, which aren't inputs. An off
// switch holds false, which counts as an answer. "-" is text but converts to NaN, so the number
// check refuses it.
it.each<[FieldSpec, FieldValue, string | undefined]>([
    [text('input'), '', 'form.error.required'],
    [text('input'), null, 'form.error.required'],
    [{...text('email'), optional: true}, '', undefined],
    [{...text('input'), disabled: true}, '', undefined],
    [text('input', 3), 'ab', 'form.error.too_short'],
    [text('email'), 'ada@example', undefined],
    [text('email'), 'ada', 'password_send.error'],
    [text('number'), '-1.5', undefined],
    [text('number'), '-', 'form.error.number'],
    [text('url'), 'example.org', 'mobile.server_url.invalid_format'],
    [{...common, type: 'select', isMultiselect: true}, [], 'form.error.required'],
    [{...common, type: 'bool'}, false, undefined],
    [{...common, type: 'buttons', options: []}, null, undefined],
])('checks %j with the value %j: %s', (field, value, id) => {
    expect(checkDialogElementForError(field, value)?.id).toBe(id);
});
