import {useEffect} from 'react';
import {setButtons} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';

interface FormButtons {
    submitId: string;
    /** Nothing for a form that brings buttons of its own. */
    submitText?: string;
    isSubmitting: boolean;
}

/** What a form's top bar offers: to close it, and to send it unless it is on its way. */
export function useFormButtons({submitId, submitText, isSubmitting}: FormButtons): void {
    const componentId = useComponentId();
    useEffect(() => {
        setButtons(componentId, {
            leftButtons: [{id: 'close-dialog', icon: 'close'}],
            rightButtons: submitText ? [{id: submitId, text: submitText, enabled: !isSubmitting}] : [],
        });
    }, [componentId, submitId, submitText, isSubmitting]);
}
