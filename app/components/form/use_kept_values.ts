import {useEffect, useState} from 'react';
import {type FieldSpec, type FieldValue, isInput} from '@/model/forms/fields';
import type {Form} from '@/model/forms/form';
import {useStore} from '@/store/react';
import {parseJson} from '@/utils/json';
import {type ById, getChanges, sameContent} from '@/utils/records';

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
 * the same form is opened again. Each step of a form has its own values. `onChange` gets each value that returns.
 */
export function useKeptValues(form: Form, onChange = form.change): () => void {
    const {dispatch, getState} = useStore();
    /** The default values of the steps that the user has reached, by the id of the step. */
    const [steps] = useState(() => new Map<string, ById<string>>());

    useEffect(() => {
        let last: ById<string>;
        const restore = (id: string) => {
            const {fields} = form.getState();
            for (const [name, text] of Object.entries(getState().views.formTexts[id] ?? {})) {
                const value = parseJson<FieldValue>(text);
                const field = fields.find(known => known.name === name);
                if (isOffered(field, value)) {
                    onChange(name, value);
                }
            }
        };
        const update = () => {
            const {id: formId = ''} = form.getState();
            const values = getValues(form);
            const defaults = steps.get(formId);
            if (!defaults) {
                steps.set(formId, values);
                last = values;
                restore(formId);
            } else if (!sameContent(values, last)) {
                last = values;
                const changes = getChanges(values, defaults) as ById<string>;
                const texts = Object.keys(changes).length ? changes : undefined;
                dispatch({type: 'FORM_TEXTS_CHANGED', formId, texts});
            }
        };
        update();
        return form.subscribe(update);
    }, [form, onChange, steps, dispatch, getState]);

    return () => {
        for (const formId of steps.keys()) {
            dispatch({type: 'FORM_TEXTS_CHANGED', formId});
        }
    };
}
