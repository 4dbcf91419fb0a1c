import {getCachedConfig} from '@platform/managed_config';
import {useEffect, useState} from 'react';
import type {AsyncAction} from '@/actions/server_call';
import type {LoginPayload} from '@/actions/session/load_me';
import {ssoLogin} from '@/actions/session/login';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {SignInScreen} from '@/components/sign_in/sign_in_screen';
import {useGoToChannel} from '@/hooks/use_go_to_channel';
import {useText} from '@/i18n/use_text';
import {isNetworkError} from '@/model/server_error';
import {providers} from '@/model/users/sign_on_providers';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import type {GlobalState} from '@/store/state';
import {isMinimumServerVersion} from '@/utils/version';
import {supportsCallback} from './callback_support';
import {SsoBrowserFlow} from './sso_browser_flow';
import {SsoWebViewFlow} from './sso_web_view_flow';
import type {SignOnTokens} from './tokens';

const signInWithTokens =
    ({token, csrf}: SignOnTokens): AsyncAction<LoginPayload> =>
    async (dispatch, _getState, {client}) => {
        client.setCSRF(csrf);
        client.setToken(token);
        return dispatch(ssoLogin());
    };

/** Signs in with single sign-on, in a browser tab or in a web view that the app observes. */
export function SSO({ssoType}: ScreenProps['SSO']) {
    const text = useText();
    const dispatch = useDispatch();
    const {Version} = useSelector(getConfig);
    const serverUrl = useSelector(({views}: GlobalState) => views.selectServer.serverUrl);
    const goToChannel = useGoToChannel();
    const [loginError, setLoginError] = useState('');
    const {entryPath, completionPath} = providers[ssoType];
    const loginUrl = serverUrl + entryPath;
    const [hasCallback, setHasCallback] = useState(() =>
        isMinimumServerVersion(Version, 5, 33) && getCachedConfig().inAppSessionAuth !== 'true' ? undefined : false,
    );

    useEffect(() => {
        if (hasCallback === undefined) {
            supportsCallback(loginUrl).then(setHasCallback);
        }
    }, [hasCallback, loginUrl]);

    const onTokens = async (tokens?: SignOnTokens) => {
        const result = tokens && (await dispatch(signInWithTokens(tokens)));
        if (result?.data) {
            goToChannel();
            return;
        }
        const {message, url} = (result?.error ?? {}) as {message?: string; url?: string};
        if (isNetworkError(result?.error)) {
            setLoginError(text('mobile.server_ping_failed'));
        } else {
            setLoginError((message || text('mobile.oauth.failed_to_login')) + (url ? `\nURL: ${url}` : ''));
        }
    };

    if (hasCallback === undefined) {
        return (
            <SignInScreen>
                <LoadingSpinner />
            </SignInScreen>
        );
    }
    const flow = {loginUrl, loginError, setLoginError, onTokens};
    return hasCallback ? (
        <SsoBrowserFlow {...flow} />
    ) : (
        <SsoWebViewFlow {...flow} completeUrlPath={completionPath} serverUrl={serverUrl} ssoType={ssoType} />
    );
}
