/*
 * Completes a sign-in that needs a second factor. The login id and password arrive as props and
 * are sent again together with the typed token. A failure is shown on the same screen, where the
 * user can try again, and a success hands over to `goToChannel`.
 */
import {dismissKeyboard} from '@platform/keyboard';
import {type SubmitEvent, useState} from 'react';
import {login} from '@/actions/session/login';
import {describeFailure} from '@/components/sign_in/failure';
import {SignInButton} from '@/components/sign_in/sign_in_button';
import {SignInField} from '@/components/sign_in/sign_in_field';
import {SignInScreen} from '@/components/sign_in/sign_in_screen';
import {useShownError} from '@/components/sign_in/use_shown_error';
import {useUnmountSignal} from '@/hooks/use_unmount_signal';
import {useText} from '@/i18n/use_text';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch} from '@/store/react';

/** Asks for the multi-factor token that some accounts need besides their password, and signs in with it. */
export function MFA({loginId, password, goToChannel}: ScreenProps['MFA']) {
    const text = useText();
    const dispatch = useDispatch();
    const signal = useUnmountSignal();
    const [token, setToken] = useState('');
    const [error, setError] = useShownError();
    const [isLoading, setIsLoading] = useState(false);

    const submit = async (event: SubmitEvent) => {
        // Without this, the browser would submit the form itself and load a new page.
        event.preventDefault();
        // The Enter key can submit the form too, so a second login is held off here while the
        // first one runs.
        if (isLoading) {
            return;
        }
        dismissKeyboard();
        // Authenticators show the token in two groups.
        const digits = token.replace(/\s/g, '');
        // "123 456" is sent as "123456". Input of nothing but spaces ends here, without a request.
        if (!digits) {
            setError(text('login_mfa.tokenReq'));
            return;
        }
        setError(undefined);
        setIsLoading(true);
        const result = await dispatch(login(loginId, password, digits, false, signal));
        if (result.error) {
            // Only a failure ends the loading state. After a success it stays on, so the form
            // can't be sent again while the next screen opens.
            setIsLoading(false);
            setError(describeFailure(result.error, text));
        } else {
            goToChannel();
        }
    };

    return (
        <SignInScreen subtitle={text('login_mfa.enterToken')} error={error}>
            <form onSubmit={submit} noValidate>
                <SignInField
                    label={text('login_mfa.token')}
                    value={token}
                    onChangeText={typed => {
                        // The error belongs to the token sent before, so it goes as soon as the
                        // user types.
                        setToken(typed);
                        setError(undefined);
                    }}
                    name="token"
                    inputMode="numeric"
                    autoComplete="one-time-code"
                    enterKeyHint="go"
                />
                <SignInButton busy={isLoading}>{text('mobile.components.select_server_view.proceed')}</SignInButton>
            </form>
        </SignInScreen>
    );
}
