import {openWebView} from '@platform/web_view';
import {useText} from '@/i18n/use_text';
import {findSignOnError, type SignOn} from './find_sign_on_error';
import {SignOnProgress} from './sign_on_progress';
import type {SsoFlowProps} from './sso_browser_flow';
import {useSignOn} from './use_sign_on';

const POLL_MS = 250;

/**
 * Opens the provider's pages in a window and watches it, for servers that don't redirect back to the app. Closes the
 * window when the sign-on has ended, and shows the server's error if there is one.
 */
export function SsoWebViewFlow({loginUrl, loginError, setLoginError, onTokens, ...signOn}: SsoFlowProps & SignOn) {
    const text = useText();
    const open = () => {
        setLoginError('');
        const view = openWebView(loginUrl);
        if (!view) {
            setLoginError(text('mobile.oauth.failed_to_open_link'));
            return undefined;
        }
        const timer = setInterval(() => {
            const error = findSignOnError(view.read(), signOn);
            if (error) {
                close();
                setLoginError(error);
            }
        }, POLL_MS);
        const close = () => {
            clearInterval(timer);
            view.close();
        };
        return close;
    };
    return <SignOnProgress error={loginError} onRestart={useSignOn({loginUrl, open, onTokens})} />;
}
