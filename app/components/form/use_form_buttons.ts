import {useEffect} from 'react';
import {setButtons} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';

interface FormButtons {
    submitId: string;
    /** Undefined if the form has its own submit buttons. */
    submitText?: string;
    isSubmitting: boolean;
}

/**
 * Sets the buttons of the top bar: one to close the form and, with a `submitText`, one to submit it, which is disabled
 * during a request. The screen handles their presses.
 */
export function useFormButtons({submitId, submitText, isSubmitting}: FormButtons): void {
    const componentId = useComponentId();
    useEffect(() => {
        setButtons(componentId, {
            leftButtons: [{id: 'close-dialog', icon: 'close'}],
            rightButtons: submitText ? [{id: submitId, text: submitText, enabled: !isSubmitting}] : [],
        });
    }, [componentId, submitId, submitText, isSubmitting]);
}
