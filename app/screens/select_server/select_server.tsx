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

/** Connects to a chat server, either at the address that the user types or at the one from the build. */
export function SelectServer({allowOtherServers = true}: ScreenProps['SelectServer']) {
    const text = useText();
    const dispatch = useDispatch();
    const serverUrl = useSelector(({views}: GlobalState) => views.selectServer.serverUrl);
    const deepLinkURL = useSelector(({views}: GlobalState) => views.root.deepLinkURL);
    const [typed, setTyped] = useState<string>();
    const [connecting, setConnecting] = useState(false);
    const [error, setError] = useShownError();
    const [beginAttempt] = useState(latestOnly);
    const press = useSinglePress();
    const url = typed ?? ((allowOtherServers && hostOf(deepLinkURL)) || serverUrl);

    const cancel = () => {
        beginAttempt();
        setConnecting(false);
    };

    const handleLoginOptions = async (config: ClientConfig, isLatest: () => boolean) => {
        const name = offersSingleSignOn(config) ? 'LoginOptions' : 'Login';
        // Loads the next screen first: both have the logo in the same place, where it must not flicker.
        await prepareScreen(name);
        if (!isLatest()) {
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
        const isLatest = beginAttempt();
        setTyped(url);
        setError(undefined);
        setConnecting(true);
        await dispatch(resetState());
        let result = await dispatch(pingServer(url, isLatest));
        if (!result.data && isLatest()) {
            setConnecting(false);
            setError(describeFailure(result.error, text));
        }
        // A user who can't choose another server waits until this one responds.
        while (!result.data && isLatest() && !allowOtherServers) {
            await wait(SHORT_DELAY_MS);
            result = await dispatch(pingServer(url, isLatest));
        }
        if (!result.data || !isLatest()) {
            return;
        }
        dispatch(resetPing());
        await dispatch(configureAnalytics());
        await handleLoginOptions(result.data, isLatest);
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
        press(handleConnect);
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
