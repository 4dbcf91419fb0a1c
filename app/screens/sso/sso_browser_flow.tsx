import {useText} from '@/i18n/use_text';
import {tryOpenURL} from '@/model/links';
import {addCallback} from './callback_support';
import {SignOnProgress} from './sign_on_progress';
import type {SignOnTokens} from './tokens';
import {useSignOn} from './use_sign_on';

export interface SsoFlowProps {
    loginUrl: string;
    loginError: string;
    setLoginError: (error: string) => void;
    /** Signs in with the tokens, or shows an error if there are none. */
    onTokens: (tokens?: SignOnTokens) => Promise<void>;
}

/** Opens the pages of the provider in the browser. The server then redirects to the app. */
export function SsoBrowserFlow({loginUrl, loginError, setLoginError, onTokens}: SsoFlowProps) {
    const text = useText();
    const open = (callbackUrl: string) => {
        setLoginError('');
        tryOpenURL(addCallback(loginUrl, callbackUrl), () => setLoginError(text('mobile.oauth.failed_to_open_link')));
        return undefined;
    };
    return <SignOnProgress error={loginError} onRestart={useSignOn({loginUrl, open, onTokens})} />;
}
