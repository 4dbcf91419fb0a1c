import {useRef, useState, useSyncExternalStore} from 'react';
import {tell} from '@/alerts/alerts';
import {describeFieldErrors, type Form, type FormState} from '@/model/forms/form';
import {useAppearance} from '@/navigation/screen_context';
import {useStore} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';

/** Shows an alert with the error if the running submission is rejected. Returns a function that prevents this. */
function alertRejection(form: Form, isAllowed: () => boolean): () => void {
    const stop = form.subscribe(() => {
        const state = form.getState();
        if (state.isSubmitting) {
            return;
        }
        stop();
        if (state.rejection && isAllowed()) {
            const formError = state.rejection.hasFormError && state.formError?.text;
            const message = formError || describeFieldErrors(state);
            tell({title: 'mobile.general.error.title', text: 'apps.error.unknown', error: {message}});
        }
    });
    return stop;
}

/** Returns the state of an open form. An alert shows an error that arrives after the user has closed the form. */
export function useFormState(form: Form): FormState {
    const {getState} = useStore();
    const [userId] = useState(getCurrentUserId(getState()));
    const stopAlert = useRef<() => void>(undefined);
    useAppearance({
        onAppear: () => stopAlert.current?.(),
        onDisappear() {
            if (form.getState().isSubmitting) {
                // After a sign-out, somebody else could read it.
                stopAlert.current = alertRejection(form, () => getCurrentUserId(getState()) === userId);
            }
        },
    });
    return useSyncExternalStore(form.subscribe, form.getState);
}
