import {useState} from 'react';
import {alertErrorWithFallback} from '@/alerts/alerts';
import {useText} from '@/i18n/use_text';
import {failureText} from '@/model/failure_text';
import {useIsOpen} from './use_is_open';

/** Sends what a form holds. A refusal stands in the form, and is told to whoever has left it meanwhile. */
export function useSubmission() {
    const text = useText();
    const isOpen = useIsOpen();
    const [isSending, setSending] = useState(false);
    const [error, setError] = useState<string>();

    /** Whether it was taken and the form is still there, to be closed. */
    const submit = async (send: () => Promise<{error?: unknown}>): Promise<boolean> => {
        // A second press can come before the button is out of reach.
        if (isSending) {
            return false;
        }
        setSending(true);
        setError(undefined);
        const {error: refusal} = await send();
        if (refusal && isOpen()) {
            setError(failureText(text, refusal));
            setSending(false);
        } else if (refusal) {
            alertErrorWithFallback(text, refusal, 'terms_of_service.api_error');
        }
        return !refusal && isOpen();
    };
    return {isSending, error, setError, submit};
}
