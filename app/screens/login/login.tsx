/*
 * Shows the form for a login id and a password and checks both before it tries to log in. The
 * inputs hold their own texts, which are read through refs on submitting, so typing does not
 * render the screen again. `useLogin` runs the attempt and holds the single error text, which the
 * checks here set as well. Enter in the first field moves to the second instead of submitting.
 */
import {dismissKeyboard, isComposing} from '@platform/keyboard';
import {getConfig as getManagedConfig} from '@platform/managed_config';
import {type KeyboardEvent, type SubmitEvent, useEffect, useRef} from 'react';
import {Button} from '@/components/kit/buttons/button';
import {SignInButton} from '@/components/sign_in/sign_in_button';
import {SignInField} from '@/components/sign_in/sign_in_field';
import {SignInScreen} from '@/components/sign_in/sign_in_screen';
import {useLocale} from '@/i18n/locale_provider';
import {useText} from '@/i18n/use_text';
import {goToScreen} from '@/navigation/helpers';
import {useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import {createLoginPlaceholder, missingLoginIdMessage} from './login_id';
import {useLogin} from './use_login';

/** Signs in with a login id and a password. */
export function Login() {
    const text = useText();
    const locale = useLocale();
    const config = useSelector(getConfig);
    const {isLoading, error, setError, signIn} = useLogin();
    const loginId = useRef<HTMLInputElement>(null);
    const password = useRef<HTMLInputElement>(null);

    // Fills in the username that the device's management prescribes, if there is one. The answer
    // arrives later, when the input may be gone, hence the check of the ref. The empty
    // dependencies make this run once per mount, so it does not overwrite later typing again and
    // again.
    useEffect(() => {
        getManagedConfig().then(({username}) => {
            if (username && loginId.current) {
                loginId.current.value = username;
            }
        });
    }, []);

    const preSignIn = (event: SubmitEvent) => {
        // Comes before the early return, as the browser would otherwise submit the form itself and
        // load a page.
        event.preventDefault();
        // Only the login id is trimmed, so an id of spaces counts as missing. Spaces in a password
        // may belong to it.
        const id = loginId.current?.value.trim() ?? '';
        const secret = password.current?.value ?? '';
        // Enter can submit the form again while an attempt is running, and a second one must not
        // start.
        if (isLoading) {
            return;
        }
        dismissKeyboard();
        if (!id) {
            // The server's own name for the LDAP login id takes precedence over the translated
            // one.
            const ldapUsername = config.LdapLoginFieldName || text('login.ldapUsernameLower');
            setError(text(missingLoginIdMessage(config), {ldapUsername}));
        } else if (!secret) {
            setError(text('login.noPassword'));
        } else {
            signIn(id, secret);
        }
    };

    const goToPassword = (event: KeyboardEvent) => {
        // During composition, as with Japanese input, Enter confirms the composed text and must
        // not move the focus. Otherwise its default action is prevented, which would submit the
        // form before a password is typed.
        if (event.key === 'Enter' && !isComposing(event.nativeEvent)) {
            event.preventDefault();
            password.current?.focus();
        }
    };

    // `noValidate` leaves the checks to `preSignIn`, whose messages depend on the configuration.
    // The button for a forgotten password needs sign-in by email or username, so it is missing if
    // only LDAP is on.
    return (
        <SignInScreen title={config.SiteName} subtitle={text('web.root.signup_info')} error={error}>
            <form onSubmit={preSignIn} noValidate>
                <SignInField
                    ref={loginId}
                    label={createLoginPlaceholder(config, text, locale)}
                    name="username"
                    inputMode="email"
                    autoComplete="username"
                    enterKeyHint="next"
                    onKeyDown={goToPassword}
                />
                <SignInField
                    ref={password}
                    label={text('login.password')}
                    name="password"
                    type="password"
                    autoComplete="current-password"
                    enterKeyHint="go"
                />
                <SignInButton
                    busy={isLoading}
                    colors={{
                        background: config.EmailLoginButtonColor,
                        border: config.EmailLoginButtonBorderColor,
                        text: config.EmailLoginButtonTextColor,
                    }}
                >
                    {text('login.signIn')}
                </SignInButton>
            </form>
            {(config.EnableSignInWithEmail === 'true' || config.EnableSignInWithUsername === 'true') && (
                <Button onPress={() => goToScreen('ForgotPassword', {id: 'password_form.title'})}>
                    {text('login.forgot')}
                </Button>
            )}
        </SignInScreen>
    );
}
