import {useEffect, useEffectEvent, useState} from 'react';
import {useFormTexts} from '@/hooks/use_form_texts';
import type {Form} from '@/model/forms/form';
import {type ById, sameContent} from '@/utils/records';

/** Returns the texts of a form by field name, without passwords. */
function getTexts(form: Form): ById<string> {
    const {fields, values} = form.getState();
    const textFields = fields.filter(field => field.type === 'text' && field.subtype !== 'password');
    return Object.fromEntries(textFields.map(({name}) => [name, String(values[name] ?? '')]));
}

/**
 * Keeps the texts of a form of an app or integration until the returned function is called, so that they return when the
 * form is opened again.
 */
export function useKeptTexts(form: Form, formId: string): () => void {
    const [defaults] = useState(() => getTexts(form));
    // With other defaults, the form has another subject, such as another order.
    const {texts, change, forget} = useFormTexts(`${formId} ${JSON.stringify(defaults)}`, defaults);

    const restore = useEffectEvent(() => {
        for (const [name, value] of Object.entries(defaults)) {
            const text = texts[name] ?? value;
            if (text !== value) {
                form.change(name, text);
            }
        }
    });
    const keep = useEffectEvent(() => {
        const next = getTexts(form);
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
