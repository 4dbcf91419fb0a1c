import {getCookie} from '@platform/cookies';
import {openWebView} from '@platform/web_view';
import {useText} from '@/i18n/use_text';
import {checkPage, type SignOn} from './check_page';
import {SignOnProgress} from './sign_on_progress';
import type {SsoFlowProps} from './sso_browser_flow';
import {useSignOn} from './use_sign_on';

const POLL_MS = 250;

/** Opens the pages of the provider in a web view and polls its address, as some servers don't redirect to the app. */
export function SsoWebViewFlow({loginUrl, loginError, setLoginError, onTokens, ...signOn}: SsoFlowProps & SignOn) {
    const text = useText();
    const open = (url: string) => {
        setLoginError('');
        const view = openWebView(url);
        if (!view) {
            setLoginError(text('mobile.oauth.failed_to_open_link'));
            return undefined;
        }
        const poll = async () => {
            const result = await checkPage(view.read(), signOn, getCookie);
            if (result) {
                close();
                await (result.tokens
                    ? onTokens(result.tokens)
                    : setLoginError(result.error || text('mobile.oauth.failed_to_login')));
            }
        };
        const timer = setInterval(poll, POLL_MS);
        const close = () => {
            clearInterval(timer);
            view.close();
        };
        return close;
    };
    return <SignOnProgress error={loginError} onRestart={useSignOn({loginUrl, open, onTokens})} />;
}
