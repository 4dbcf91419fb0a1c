import {useState} from 'react';
import {useStore} from '@/store/react';
import {type ById, getChanges} from '@/utils/records';

/**
 * Returns the `texts` of a form, and `change` to replace them while the user edits. The device keeps the changed ones
 * until `forget` is called, so that they return when the form is opened again, for example after a crash.
 *
 * The texts follow `currentTexts` and `currentId` until the first change. `saved` has those that the user has changed.
 */
export function useFormTexts<T extends Record<keyof T, string>>(currentId: string, currentTexts: T) {
    const {dispatch, getState} = useStore();
    const current = {formId: currentId, saved: currentTexts, texts: currentTexts};
    const [edited, setEdited] = useState(() => {
        const kept = getState().views.formTexts[currentId];
        return kept && {...current, texts: {...currentTexts, ...kept}};
    });
    const {formId, saved, texts} = edited ?? current;

    const change = (next: T) => {
        setEdited({formId, saved, texts: next});
        const changes = getChanges(next, saved) as ById<string>;
        dispatch({type: 'FORM_TEXTS_CHANGED', formId, texts: Object.keys(changes).length ? changes : undefined});
    };
    return {saved, texts, change, forget: () => dispatch({type: 'FORM_TEXTS_CHANGED', formId})};
}
