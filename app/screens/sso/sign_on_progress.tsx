import {LoadingSpinner} from '@/components/loading_spinner';
import {SignInButton} from '@/components/sign_in/sign_in_button';
import {SignInScreen} from '@/components/sign_in/sign_in_screen';
import {useText} from '@/i18n/use_text';
import {createStyleSheet} from '@/styles/style_sheet';

interface Props {
    error: string;
    onRestart: () => void;
}

const styles = createStyleSheet({spinner: {height: 56, marginTop: 24}});

/** What the app shows while the user is busy on the provider's pages. */
export function SignOnProgress({error, onRestart}: Props) {
    const text = useText();
    return error ? (
        <SignInScreen error={error.replace(/^.*[^.]$/, '$&.')}>
            <SignInButton type="button" onClick={onRestart}>
                {text('mobile.oauth.try_again')}
            </SignInButton>
        </SignInScreen>
    ) : (
        <SignInScreen subtitle={text('mobile.oauth.switch_to_browser')}>
            <SignInButton type="button" onClick={onRestart}>
                {text('mobile.oauth.restart_login')}
            </SignInButton>
            <div className={styles.spinner}>
                <LoadingSpinner />
            </div>
        </SignInScreen>
    );
}
