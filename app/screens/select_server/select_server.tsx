import {dismissKeyboard} from '@platform/keyboard';
import {type SubmitEvent, useEffect, useEffectEvent, useState} from 'react';
import {configureAnalytics} from '@/actions/server/analytics';
import {resetPing} from '@/actions/server/ping';
import {resetState} from '@/actions/session/remove_user_data';
import {SHORT_DELAY_MS, wait} from '@/actions/until_answered';
import {describeFailure} from '@/components/sign_in/failure';
import {SignInButton} from '@/components/sign_in/sign_in_button';
import {SignInField} from '@/components/sign_in/sign_in_field';
import {SignInScreen} from '@/components/sign_in/sign_in_screen';
import {useShownError} from '@/components/sign_in/use_shown_error';
import {BuildConfig} from '@/config';
import {useSinglePress} from '@/hooks/use_single_press';
import {useText} from '@/i18n/use_text';
import {isValidUrl} from '@/model/links';
import type {ClientConfig} from '@/model/server';
import {offersSingleSignOn} from '@/model/users/sign_on_providers';
import {goToScreen, resetToScreen} from '@/navigation/helpers';
import {prepareScreen} from '@/navigation/registry';
import {useAppearance} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import type {GlobalState} from '@/store/state';
import {latestOnly} from '@/utils/latest_only';
import {AppVersion} from './app_version';
import {pingServer} from './ping_server';
import {sanitizeUrl} from './server_address';

const hostOf = (link: string) => (URL.canParse(link) ? new URL(link).host : '');

/** Finds the chat server: at the address that the user gives, or else at the one that the build knows. */
export function SelectServer({allowOtherServers = true}: ScreenProps['SelectServer']) {
    const text = useText();
    const dispatch = useDispatch();
    const serverUrl = useSelector(({views}: GlobalState) => views.selectServer.serverUrl);
    const deepLinkURL = useSelector(({views}: GlobalState) => views.root.deepLinkURL);
    const [typed, setTyped] = useState<string>();
    const [connecting, setConnecting] = useState(false);
    const [error, setError] = useShownError();
    const [beginAttempt] = useState(latestOnly);
    const once = useSinglePress();
    const url = typed ?? ((allowOtherServers && hostOf(deepLinkURL)) || serverUrl);

    const cancel = () => {
        beginAttempt();
        setConnecting(false);
    };

    const handleLoginOptions = async (config: ClientConfig, isWanted: () => boolean) => {
        const name = offersSingleSignOn(config) ? 'LoginOptions' : 'Login';
        // Both screens show the mark in the same place: it must not go between them.
        await prepareScreen(name);
        if (!isWanted()) {
            return;
        }
        const title = {id: name === 'Login' ? 'mobile.routes.login' : 'mobile.routes.loginOptions'} as const;
        if (allowOtherServers && !BuildConfig.AutoSelectServerUrl) {
            goToScreen(name, title);
        } else {
            resetToScreen(name, title, {}, {topBar: {visible: false}});
        }
    };

    const connect = async () => {
        const isWanted = beginAttempt();
        setTyped(url);
        setError(undefined);
        setConnecting(true);
        await dispatch(resetState());
        let result = await dispatch(pingServer(url, isWanted));
        if (!result.data && isWanted()) {
            setConnecting(false);
            setError(describeFailure(result.error, text));
        }
        // Who can't turn to another server waits for this one.
        while (!result.data && isWanted() && !allowOtherServers) {
            await wait(SHORT_DELAY_MS);
            result = await dispatch(pingServer(url, isWanted));
        }
        if (!result.data || !isWanted()) {
            return;
        }
        dispatch(resetPing());
        await dispatch(configureAnalytics());
        await handleLoginOptions(result.data, isWanted);
    };

    const handleConnect = () => {
        dismissKeyboard();
        const address = sanitizeUrl(url);
        if (connecting) {
            cancel();
        } else if (!url.trim() || !address) {
            setError(text('mobile.server_url.empty'));
        } else if (!isValidUrl(address)) {
            setError(text('mobile.server_url.invalid_format'));
        } else {
            connect();
        }
    };

    const begin = useEffectEvent(() => {
        if (!allowOtherServers && serverUrl) {
            handleConnect();
        }
    });
    useEffect(() => {
        begin();
        prepareScreen('Login');
    }, []);
    useAppearance({onDisappear: cancel});

    const submit = (event: SubmitEvent) => {
        event.preventDefault();
        once(handleConnect);
    };

    return (
        <SignInScreen
            title={text('mobile.components.select_server_view.enterServerUrl')}
            error={error}
            delayed={!allowOtherServers}
            footer={<AppVersion />}
        >
            <form onSubmit={submit} noValidate>
                <SignInField
                    aria-label={text('mobile.components.select_server_view.enterServerUrl')}
                    placeholder={text('mobile.components.select_server_view.siteUrlPlaceholder')}
                    value={url}
                    onChangeText={setTyped}
                    readOnly={!allowOtherServers || connecting}
                    name="server"
                    inputMode="url"
                    autoComplete="url"
                    enterKeyHint="go"
                />
                <SignInButton>
                    {text(`mobile.components.select_server_view.${connecting ? 'connecting' : 'connect'}`)}
                </SignInButton>
            </form>
        </SignInScreen>
    );
}
