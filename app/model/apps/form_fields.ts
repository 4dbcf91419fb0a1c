/*
 * Translates between the forms of apps and the form model of the client. On the way in,
 * `toFormContent` turns each field into a spec with its initial value. On the way out,
 * `toAppValues` turns the entered values back into the format of apps, with choices as label and
 * value pairs.
 */
import {
    type Choice,
    type FieldSpec,
    type FieldValue,
    type FormContent,
    type FormValues,
    getMaxLength,
    toTextType,
} from '@/model/forms/fields';
import {ViewTypes} from '@/model/views';
import {AppFieldTypes} from './constants';
import type {AppFieldRecord, AppFormRecord, AppFormValue, AppSelectOption} from './types';

/**
 * An option without a label shows its value, so {label: '', value: '3'} gets the text "3".
 * `toOption` then sends "3" back as the label too.
 */
export const toChoice = ({label, value}: AppSelectOption): Choice => ({text: label || value, value});

const toOption = ({text, value}: Choice): AppSelectOption => ({label: text, value});

/**
 * An undefined value, an empty string and false all become null. Nonempty strings and true pass
 * unchanged.
 */
function toFieldValue(value: AppFormValue | undefined): FieldValue {
    if (!value || typeof value !== 'object') {
        return value || null;
    }
    return Array.isArray(value) ? value.map(toChoice) : toChoice(value);
}

/**
 * Unlike `toFieldValue`, this keeps false and empty strings as they are, so a switch that is off
 * is sent as false.
 */
function toAppValue(value: FieldValue): AppFormValue {
    if (!value || typeof value !== 'object') {
        return value;
    }
    return Array.isArray(value) ? value.map(toOption) : toOption(value);
}

/** The values of a form in the format of apps. */
export const toAppValues = (values: FormValues): Record<string, AppFormValue> =>
    Object.fromEntries(Object.entries(values).map(([name, value]) => [name, toAppValue(value)]));

/**
 * Static selects have no entry. Their `dataSource` is undefined, and their choices come from
 * `options` alone.
 */
const DATA_SOURCES: Record<string, string> = {
    [AppFieldTypes.USER]: ViewTypes.DATA_SOURCE_USERS,
    [AppFieldTypes.CHANNEL]: ViewTypes.DATA_SOURCE_CHANNELS,
    [AppFieldTypes.DYNAMIC_SELECT]: ViewTypes.DATA_SOURCE_DYNAMIC,
};

function toFieldSpec(field: AppFieldRecord): FieldSpec {
    const common = {
        name: field.name,
        label: field.modal_label || field.label || field.name,
        placeholder: field.hint,
        description: field.description,
        value: toFieldValue(field.value),
        optional: !field.is_required,
        disabled: field.readonly,
    };
    switch (field.type) {
        case AppFieldTypes.TEXT: {
            const subtype = toTextType(field.subtype);
            // The limit depends on the converted subtype as well as on the app's own `max_length`.
            return {...common, type: 'text', subtype, maxLength: getMaxLength(subtype, field.max_length)};
        }
        case AppFieldTypes.BOOL:
            // Replaces the common value, in which false has become null: a switch needs true or
            // false.
            return {...common, type: 'bool', value: Boolean(field.value)};
        case AppFieldTypes.MARKDOWN:
            return {...common, type: 'markdown'};
        case AppFieldTypes.STATIC_SELECT:
        case AppFieldTypes.DYNAMIC_SELECT:
        case AppFieldTypes.USER:
        case AppFieldTypes.CHANNEL:
            return {
                ...common,
                type: 'select',
                dataSource: DATA_SOURCES[field.type],
                options: field.options?.map(toChoice),
                isMultiselect: field.multiselect,
            };
        default:
            // Keeps the name and value of the field, so the form still knows about it.
            return {...common, type: 'hidden'};
    }
}

/** Converts an app's form. Its `submit_buttons` field becomes buttons, and fields of unknown types are hidden. */
export const toFormContent = ({header, fields = [], submit_buttons}: AppFormRecord): FormContent => ({
    introduction: header,
    fields: fields.map(field =>
        field.name === submit_buttons && field.options?.length
            ? {type: 'buttons', name: field.name, value: null, options: field.options.map(toChoice)}
            : toFieldSpec(field),
    ),
});
