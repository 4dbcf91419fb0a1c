import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {SignInButton} from '@/components/sign_in/sign_in_button';
import {SignInScreen} from '@/components/sign_in/sign_in_screen';
import {useText} from '@/i18n/use_text';

export interface SsoFlowProps {
    loginError: string;
    onRestart: () => void;
}

/** Shown while the user signs in on the pages of the provider, with the error if that failed. A button starts again. */
export function SsoBrowserFlow({loginError, onRestart}: SsoFlowProps) {
    const text = useText();
    return loginError ? (
        <SignInScreen error={loginError.replace(/^.*[^.]$/, '$&.')}>
            <SignInButton type="button" onPress={onRestart}>
                {text('mobile.oauth.try_again')}
            </SignInButton>
        </SignInScreen>
    ) : (
        <SignInScreen subtitle={text('mobile.oauth.switch_to_browser')}>
            <SignInButton type="button" onPress={onRestart}>
                {text('mobile.oauth.restart_login')}
            </SignInButton>
            <LoadingSpinner />
        </SignInScreen>
    );
}
