import {getCookie} from '@platform/cookies';
import {openWebView} from '@platform/web_view';
import {useText} from '@/i18n/use_text';
import {checkPage, type SignOn} from './check_page';
import {SignOnProgress} from './sign_on_progress';
import type {SsoFlowProps} from './sso_browser_flow';
import {useSignOn} from './use_sign_on';

/** Milliseconds between two looks at the page. */
const PAUSE = 250;

/** The app watches the provider's pages, since some servers do not send the browser back to it. */
export function SsoWebViewFlow({loginUrl, loginError, setLoginError, onTokens, ...signOn}: SsoFlowProps & SignOn) {
    const text = useText();
    const open = (url: string) => {
        setLoginError('');
        const view = openWebView(url);
        if (!view) {
            setLoginError(text('mobile.oauth.failed_to_open_link'));
            return undefined;
        }
        const look = async () => {
            const outcome = await checkPage(view.read(), signOn, getCookie);
            if (outcome) {
                close();
                await (outcome.tokens
                    ? onTokens(outcome.tokens)
                    : setLoginError(outcome.refusal || text('mobile.oauth.failed_to_login')));
            }
        };
        const timer = setInterval(look, PAUSE);
        const close = () => {
            clearInterval(timer);
            view.close();
        };
        return close;
    };
    return <SignOnProgress error={loginError} onRestart={useSignOn({loginUrl, open, onTokens})} />;
}
