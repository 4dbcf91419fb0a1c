import {type SubmitEvent, useState} from 'react';
import {useDispatch} from 'react-redux';
import {sendPasswordResetEmail} from '@/actions/session/account';
import {IntlText} from '@/components/intl_text';
import {describeFailure} from '@/components/sign_in/failure';
import {SignInButton} from '@/components/sign_in/sign_in_button';
import {SignInField} from '@/components/sign_in/sign_in_field';
import {SignInScreen} from '@/components/sign_in/sign_in_screen';
import {useShownError} from '@/components/sign_in/use_shown_error';
import {useText} from '@/i18n/use_text';
import type {AppDispatch} from '@/store/store';
import {createStyleSheet} from '@/styles/style_sheet';
import {isEmail} from '@/utils/email';

const styles = createStyleSheet({
    sent: {
        marginTop: 24,
        padding: 16,
        border: '1px solid #d6e9c6',
        borderRadius: 8,
        background: '#dff0d8',
        color: '#3c763d',
        textAlign: 'center',
        textWrap: 'balance',
    },
    address: {margin: '8px 0', fontWeight: 600, overflowWrap: 'anywhere'},
});

/** Asks the server to mail a link with which a password can be set anew. */
export function ForgotPassword() {
    const text = useText();
    const dispatch = useDispatch<AppDispatch>();
    const [email, setEmail] = useState('');
    const [error, setError] = useShownError();
    const [isLoading, setIsLoading] = useState(false);
    const [sentPasswordLink, setSentPasswordLink] = useState(false);

    const submitResetPassword = async (event: SubmitEvent) => {
        event.preventDefault();
        if (isLoading) {
            return;
        }
        if (!isEmail(email)) {
            setError(text('password_send.error'));
            return;
        }
        setIsLoading(true);
        const result = await dispatch(sendPasswordResetEmail(email));
        setIsLoading(false);
        setError(result.error ? describeFailure(result.error, text) : undefined);
        setSentPasswordLink(!result.error);
    };

    if (sentPasswordLink) {
        return (
            <SignInScreen>
                <div role="alert" className={styles.sent}>
                    <IntlText as="p" id="password_send.link" />
                    <p className={styles.address}>{email}</p>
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
                    value={email}
                    onChange={event => setEmail(event.target.value)}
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
