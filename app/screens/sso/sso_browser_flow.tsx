import {useText} from '@/i18n/use_text';
import {tryOpenURL} from '@/model/links';
import {SignOnProgress} from './sign_on_progress';
import type {SignOnTokens} from './tokens';
import {useSignOn} from './use_sign_on';

export interface SsoFlowProps {
    loginUrl: string;
    loginError: string;
    setLoginError: (error: string) => void;
    /** Signs in with what the server handed out, or says that it handed out nothing. */
    onTokens: (tokens?: SignOnTokens) => Promise<void>;
}

/** The provider's pages open in the browser, and the server sends it back to the app. */
export function SsoBrowserFlow({loginUrl, loginError, setLoginError, onTokens}: SsoFlowProps) {
    const text = useText();
    const open = (url: string) => {
        setLoginError('');
        tryOpenURL(url, () => setLoginError(text('mobile.oauth.failed_to_open_link')));
        return undefined;
    };
    return <SignOnProgress error={loginError} onRestart={useSignOn({loginUrl, open, onTokens})} />;
}
