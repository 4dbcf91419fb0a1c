/*
 * Asks for an email address and requests a reset link for it. A submit is ignored while a request
 * runs, refused with a message if the address is malformed, and otherwise sent. On success a
 * confirmation with the address replaces the form; on failure the form stays, with the error and
 * the typed text.
 */
import {type SubmitEvent, useState} from 'react';
import {sendPasswordResetEmail} from '@/actions/session/account';
import {describeFailure} from '@/components/sign_in/failure';
import {SignInButton} from '@/components/sign_in/sign_in_button';
import {SignInField} from '@/components/sign_in/sign_in_field';
import {SignInScreen} from '@/components/sign_in/sign_in_screen';
import {useShownError} from '@/components/sign_in/use_shown_error';
import {IntlText} from '@/components/text/intl_text';
import {useText} from '@/i18n/use_text';
import {useDispatch} from '@/store/react';
import {isEmail} from '@/utils/email';
import styles from './forgot_password.module.css';

/** Requests an email with a link for resetting the password. */
export function ForgotPassword() {
    const text = useText();
    const dispatch = useDispatch();
    const [typed, setEmail] = useState('');
    // The trimmed value is checked, sent and shown in the confirmation, while the field keeps what
    // was typed. Spaces alone therefore count as empty and leave the button disabled.
    const email = typed.trim();
    const [error, setError] = useShownError();
    const [isLoading, setIsLoading] = useState(false);
    const [sentPasswordLink, setSentPasswordLink] = useState(false);

    const submitResetPassword = async (event: SubmitEvent) => {
        event.preventDefault();
        // A form can also be submitted from the keyboard, so a second submit during a request is
        // stopped here and not left to the button.
        if (isLoading) {
            return;
        }
        // The form has noValidate, so the browser doesn't check the address and shows no message
        // of its own.
        if (!isEmail(email)) {
            setError(text('password_send.error'));
            return;
        }
        setIsLoading(true);
        const result = await dispatch(sendPasswordResetEmail(email));
        setIsLoading(false);
        // Undefined on success, which clears the message of an earlier attempt.
        setError(result.error ? describeFailure(result.error, text) : undefined);
        setSentPasswordLink(!result.error);
    };

    if (sentPasswordLink) {
        return (
            <SignInScreen>
                <div role="alert" className={styles.sent}>
                    <IntlText as="p" id="password_send.link" />
                    <strong>{email}</strong>
                    <IntlText as="p" id="password_send.checkInbox" />
                </div>
            </SignInScreen>
        );
    }
    return (
        <SignInScreen subtitle={text('password_send.description')} error={error}>
            <form onSubmit={submitResetPassword} noValidate>
                <SignInField
                    label={text('login.email')}
                    value={typed}
                    onChangeText={setEmail}
                    name="email"
                    inputMode="email"
                    autoComplete="email"
                    enterKeyHint="send"
                />
                <SignInButton disabled={!email} busy={isLoading}>
                    {text('password_send.reset')}
                </SignInButton>
            </form>
        </SignInScreen>
    );
}
