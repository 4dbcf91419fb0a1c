import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {SignInButton} from '@/components/sign_in/sign_in_button';
import {SignInScreen} from '@/components/sign_in/sign_in_screen';
import {useText} from '@/i18n/use_text';

interface Props {
    error: string;
    onRestart: () => void;
}

/** Shown while the user signs in on the pages of the provider, with the error if that failed. A button starts again. */
export function SignOnProgress({error, onRestart}: Props) {
    const text = useText();
    return error ? (
        <SignInScreen error={error.replace(/^.*[^.]$/, '$&.')}>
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
