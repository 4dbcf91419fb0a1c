/*
 * Translates in both directions between the elements of an integration's dialog and the app's
 * form. On opening, each element becomes one field that carries its default as the first value. On
 * submitting, the form's values become a record with an entry per element, looked up by `name`.
 * The element is needed again then, since its type decides how a value is read.
 */
import {type FieldSpec, type FieldValue, type FormValues, getMaxLength, toTextType} from '@/model/forms/fields';
import type {DialogElement} from '@/model/integrations';

/** Converts a dialog element to a form field. Elements of an unknown type become hidden fields. */
export function toFieldSpec(element: DialogElement): FieldSpec {
    const {name, display_name, default: value = null, placeholder, help_text, optional, data_source} = element;
    const common = {name, label: display_name, placeholder, description: help_text, value: value || null, optional};
    const options = element.options ?? [];
    // A default that matches none of the options selects nothing.
    const chosen = options.find(option => option.value === value) ?? null;
    switch (element.type) {
        case 'text':
        case 'textarea': {
            const subtype = toTextType(element.type === 'text' ? element.subtype : element.type);
            const maxLength = getMaxLength(subtype, element.max_length);
            return {...common, type: 'text', subtype, minLength: element.min_length, maxLength};
        }
        case 'select':
            return data_source
                ? {...common, type: 'select', dataSource: data_source, value: value ? {text: '', value} : null}
                : {...common, type: 'select', options, value: chosen};
        case 'radio':
            return {...common, type: 'radio', options, value: chosen};
        case 'bool':
            // The default may be a boolean or text: `true` and "True" both give true, while null
            // becomes "null" and so false.
            return {...common, type: 'bool', value: String(value).toLowerCase() === 'true'};
        default:
            return {...common, type: 'hidden'};
    }
}

function toPlainValue({type, subtype}: DialogElement, value: FieldValue): FieldValue | number {
    if (value !== null && typeof value === 'object') {
        // A chosen option is reduced to its value, and an object without one to null.
        return 'value' in value ? value.value : null;
    }
    // Without the check, an empty number field would be sent as 0, since Number('') is 0. The text
    // "0" is truthy and does become 0.
    return type === 'text' && subtype === 'number' ? (value ? Number(value) : null) : value;
}

/** Converts form values to the plain values that integrations expect. */
export const toSubmission = (elements: DialogElement[], values: FormValues): Record<string, FieldValue | number> =>
    Object.fromEntries(elements.map(element => [element.name, toPlainValue(element, values[element.name] ?? null)]));
