import {AppLogo} from '@/components/app_logo';
import {LoadingSpinner} from '@/components/loading_spinner';
import {SignInButton} from '@/components/sign_in/sign_in_button';
import {ThemedStatusBar} from '@/components/themed_status_bar';
import {useTheme} from '@/hooks/use_theme';
import {useText} from '@/i18n/use_text';
import {makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {secondaryText} from '@/styles/theme_colors';

interface Props {
    error: string;
    onRestart: () => void;
}

const getStyles = makeStyleSheetFromTheme(theme => ({
    screen: {
        display: 'flex',
        flex: 1,
        flexDirection: 'column',
        alignItems: 'center',
        justifyContent: 'center',
        gap: 16,
        padding: 24,
        background: theme.centerChannelBg,
        color: secondaryText(theme),
        textAlign: 'center',
    },
    text: {maxWidth: 360, overflowWrap: 'anywhere', whiteSpace: 'pre-line'},
    button: {width: 'auto', minWidth: 200, alignSelf: 'center'},
    spinner: {height: 56},
}));

/** What the app shows while the user is busy on the provider's pages. */
export function SignOnProgress({error, onRestart}: Props) {
    const theme = useTheme();
    const styles = getStyles(theme);
    const text = useText();
    return (
        <div className={styles.screen}>
            <ThemedStatusBar />
            <AppLogo viewBox="0 50 400 300" height={72} />
            <p role={error ? 'alert' : 'status'} className={styles.text}>
                {error ? error.replace(/^.*[^.]$/, '$&.') : text('mobile.oauth.switch_to_browser')}
            </p>
            <SignInButton
                type="button"
                colors={{background: theme.buttonBg, text: theme.buttonColor}}
                className={styles.button}
                onClick={onRestart}
            >
                {text(error ? 'mobile.oauth.try_again' : 'mobile.oauth.restart_login')}
            </SignInButton>
            <div className={styles.spinner}>{!error && <LoadingSpinner />}</div>
        </div>
    );
}
