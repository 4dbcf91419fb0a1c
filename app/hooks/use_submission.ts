import {useState} from 'react';
import {tell} from '@/alerts/alerts';
import {useText} from '@/i18n/use_text';
import {failureText} from '@/model/failure_text';
import {useIsMounted} from './use_is_mounted';

/**
 * Returns `submit`, which sends a form and resolves to true if the caller should close the form. After a failure,
 * `error` is the text for the form to show. If the user has closed the form, an alert shows it instead. `onSuccess` is
 * called after every success, and `isSending` then stays true.
 */
export function useSubmission(onSuccess?: () => void) {
    const text = useText();
    const isMounted = useIsMounted();
    const [isSending, setSending] = useState(false);
    const [error, setError] = useState<string>();

    /** Resolves to true if the submission succeeded and the form is still open, so that the caller can close it. */
    const submit = async (send: () => Promise<{error?: unknown}>): Promise<boolean> => {
        // A second press can arrive before the button is disabled.
        if (isSending) {
            return false;
        }
        setSending(true);
        setError(undefined);
        const {error: failure} = await send();
        if (!failure) {
            onSuccess?.();
        }
        if (failure && isMounted()) {
            setError(failureText(text, failure));
            setSending(false);
        } else if (failure) {
            tell({text: 'mobile.failed_network_action.title', error: failure});
        }
        return !failure && isMounted();
    };
    return {isSending, error, setError, submit};
}
