import {useEffect, useEffectEvent, useState} from 'react';
import {useFormTexts} from '@/hooks/use_form_texts';
import {type FieldSpec, type FieldValue, isInput} from '@/model/forms/fields';
import type {Form} from '@/model/forms/form';
import {parseJson} from '@/utils/json';
import {type ById, sameContent} from '@/utils/records';

const isPassword = (field: FieldSpec): boolean => field.type === 'text' && field.subtype === 'password';

/** Returns the values of a form as JSON by field name, without passwords. */
function getValues(form: Form): ById<string> {
    const {fields, values} = form.getState();
    const kept = fields.filter(field => isInput(field) && !isPassword(field));
    return Object.fromEntries(kept.map(({name}) => [name, JSON.stringify(values[name] ?? null)]));
}

/** Whether the options of a field still include the choice. A menu without options gets them from the server. */
function isOffered(field: FieldSpec | undefined, value: FieldValue): boolean {
    const options = field && 'options' in field ? field.options : undefined;
    const chosen = value !== null && typeof value === 'object' ? [value].flat() : [];
    return !options?.length || chosen.every(choice => options.some(option => option.value === choice.value));
}

/**
 * Keeps the values of a form of an app or integration until the returned function is called, so that they return when
 * the form is opened again. `onChange` gets each value that returns.
 */
export function useKeptValues(form: Form, formId: string, onChange = form.change): () => void {
    const [defaults] = useState(() => getValues(form));
    // With other defaults, the form has another subject, such as another order.
    const {texts, change, forget} = useFormTexts(`${formId} ${JSON.stringify(defaults)}`, defaults);

    const restore = useEffectEvent(() => {
        const {fields} = form.getState();
        for (const [name, text] of Object.entries(texts)) {
            const value = parseJson<FieldValue>(text ?? '');
            const field = fields.find(known => known.name === name);
            if (text !== defaults[name] && isOffered(field, value)) {
                onChange(name, value);
            }
        }
    });
    const keep = useEffectEvent(() => {
        const next = getValues(form);
        if (!sameContent(next, texts)) {
            change(next);
        }
    });
    useEffect(() => {
        restore();
        return form.subscribe(() => keep());
    }, [form]);
    return forget;
}
