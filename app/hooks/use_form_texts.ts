import {useState} from 'react';
import {useStore} from '@/store/react';
import {type ById, getChanges} from '@/utils/records';

/**
 * Returns the `texts` of a form, and `change` to replace them while the user edits. The device keeps the changed ones
 * until `forget` is called, so that they return when the form is opened again, for example after a crash.
 */
export function useFormTexts<T extends Record<keyof T, string>>(formId: string, saved: T) {
    const {dispatch, getState} = useStore();
    const [texts, setTexts] = useState<T>(() => ({...saved, ...getState().views.formTexts[formId]}));

    const change = (next: T) => {
        setTexts(next);
        const changes = getChanges(next, saved) as ById<string>;
        dispatch({type: 'FORM_TEXTS_CHANGED', formId, texts: Object.keys(changes).length ? changes : undefined});
    };
    return {texts, change, forget: () => dispatch({type: 'FORM_TEXTS_CHANGED', formId})};
}
