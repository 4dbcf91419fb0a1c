/*
 * Runs one sign-on attempt at a time and turns its tokens into a session. The attempt is kept in
 * state, and an effect waits for its two promises: whether the server can redirect to the app,
 * which picks the flow to show, and the tokens, which lead to a channel or to an error. A restart
 * replaces the attempt, which makes the effect stop the former one.
 */
import {useEffect, useEffectEvent, useState} from 'react';
import type {AsyncAction} from '@/actions/server_call';
import type {LoginPayload} from '@/actions/session/load_me';
import {ssoLogin} from '@/actions/session/login';
import {type SignOn, type SignOnTokens, startSignOn} from '@/actions/session/start_sign_on';
import {useGoToChannel} from '@/hooks/use_go_to_channel';
import {useUnmountSignal} from '@/hooks/use_unmount_signal';
import {useText} from '@/i18n/use_text';
import {isNetworkError} from '@/model/server_error';
import {providers} from '@/model/users/sign_on_providers';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import type {GlobalState} from '@/store/state';
import {SsoBrowserFlow} from './sso_browser_flow';
import {SsoWebViewFlow} from './sso_web_view_flow';

/**
 * Sets both tokens on the client before it dispatches `ssoLogin`, so that the login already runs
 * with them.
 */
const signInWithTokens =
    ({token, csrf}: SignOnTokens, signal: AbortSignal): AsyncAction<LoginPayload> =>
    async (dispatch, _getState, {client}) => {
        client.setCSRF(csrf);
        client.setToken(token);
        return dispatch(ssoLogin(signal));
    };

/** Signs in with single sign-on, in a browser tab or in a web view that the app observes. */
export function SSO({ssoType, signOn: first}: ScreenProps['SSO']) {
    const text = useText();
    const dispatch = useDispatch();
    const serverUrl = useSelector(({views}: GlobalState) => views.selectServer.serverUrl);
    const goToChannel = useGoToChannel();
    const signal = useUnmountSignal();
    const getOpenError = ({view}: SignOn) => (view ? '' : text('mobile.oauth.failed_to_open_link'));
    // Takes over an attempt that was started before this screen opened, if there is one. Otherwise
    // the first render starts it, and later renders don't repeat that.
    const [signOn, setSignOn] = useState(() => first ?? dispatch(startSignOn(ssoType)));
    // Undefined until the attempt has the answer. Only `false` selects the web view flow, so the
    // browser flow shows in the meantime.
    const [hasCallback, setHasCallback] = useState<boolean>();
    const [loginError, setLoginError] = useState(() => getOpenError(signOn));

    const onTokens = useEffectEvent(async (tokens?: SignOnTokens) => {
        const result = tokens && (await dispatch(signInWithTokens(tokens, signal)));
        if (result?.data) {
            goToChannel();
            return;
        }
        // Without tokens there is no result either, so both fields are undefined and the general
        // login error shows.
        const {message, url} = (result?.error ?? {}) as {message?: string; url?: string};
        if (isNetworkError(result?.error)) {
            setLoginError(text('mobile.server_ping_failed'));
        } else {
            setLoginError((message || text('mobile.oauth.failed_to_login')) + (url ? `\nURL: ${url}` : ''));
        }
    });
    useEffect(() => {
        signOn.hasCallback.then(setHasCallback);
        // Stops the attempt only after `onTokens` has finished, whether the login succeeded or
        // not.
        signOn.tokens.then(onTokens).then(signOn.stop);
        return signOn.stop;
    }, [signOn]);

    const restart = () => {
        // Passes on what is known about the redirect, which is still undefined if the user
        // restarts early.
        const next = dispatch(startSignOn(ssoType, hasCallback));
        setSignOn(next);
        setLoginError(getOpenError(next));
    };
    const flow = {loginError, onRestart: restart};
    return hasCallback === false ? (
        <SsoWebViewFlow
            {...flow}
            signOn={signOn}
            setLoginError={setLoginError}
            completeUrlPath={providers[ssoType].completionPath}
            serverUrl={serverUrl}
            ssoType={ssoType}
        />
    ) : (
        <SsoBrowserFlow {...flow} />
    );
}
