import {dismissKeyboard} from '@platform/keyboard';
import {type SubmitEvent, useEffect, useEffectEvent, useState} from 'react';
import {SignInButton} from '@/components/sign_in/sign_in_button';
import {SignInField} from '@/components/sign_in/sign_in_field';
import {SignInScreen} from '@/components/sign_in/sign_in_screen';
import {useText} from '@/i18n/use_text';
import {isValidUrl} from '@/model/links';
import {prepareScreen} from '@/navigation/registry';
import {useAppearance} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useSelector} from '@/store/react';
import type {GlobalState} from '@/store/state';
import {preventDoubleTap} from '@/utils/prevent_double_tap';
import {AppVersion} from './app_version';
import {sanitizeUrl} from './server_address';
import {useConnection} from './use_connection';

const hostOf = (link: string) => (URL.canParse(link) ? new URL(link).host : '');

/** The second press of a double Enter would cancel the connection. */
const pressOnce = preventDoubleTap((press: () => void) => press());

/**
 * Connects to the chat server at the address that the user types, and opens the login. Without `allowOtherServers`,
 * connects at once to the one that the build or the organisation prescribes.
 */
export function SelectServer({allowOtherServers = true}: ScreenProps['SelectServer']) {
    const text = useText();
    const {connecting, connect, cancel, error, setError} = useConnection(allowOtherServers);
    const serverUrl = useSelector(({views}: GlobalState) => views.selectServer.serverUrl);
    const deepLinkURL = useSelector(({views}: GlobalState) => views.root.deepLinkURL);
    const [typed, setTyped] = useState<string>();
    const url = typed ?? ((allowOtherServers && hostOf(deepLinkURL)) || serverUrl);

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
            // Keeps the address in the field while the stored one changes.
            setTyped(url);
            connect(url);
        }
    };
    const connectAtOnce = useEffectEvent(() => {
        if (!allowOtherServers && serverUrl) {
            handleConnect();
        }
    });
    useEffect(() => {
        connectAtOnce();
        prepareScreen('Login');
    }, []);
    useAppearance({onDisappear: cancel});

    const submit = (event: SubmitEvent) => {
        event.preventDefault();
        pressOnce(handleConnect);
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
