import {useState} from 'react';
import {configureAnalytics} from '@/actions/server/analytics';
import {resetPing} from '@/actions/server/ping';
import {resetState} from '@/actions/session/remove_user_data';
import {SHORT_DELAY_MS, wait} from '@/actions/until_answered';
import {describeFailure} from '@/components/sign_in/failure';
import {useShownError} from '@/components/sign_in/use_shown_error';
import {BuildConfig} from '@/config';
import {useText} from '@/i18n/use_text';
import type {ClientConfig} from '@/model/server';
import {offersSingleSignOn} from '@/model/users/sign_on_providers';
import {goToScreen, resetToScreen} from '@/navigation/helpers';
import {prepareScreen} from '@/navigation/registry';
import {useDispatch} from '@/store/react';
import {latestOnly} from '@/utils/latest_only';
import {pingServer} from './ping_server';

/** Opens the login form, or the list of login options if the server has several. */
async function handleLoginOptions(
    config: ClientConfig,
    canChangeServer: boolean,
    isLatest: () => boolean,
): Promise<void> {
    const name = offersSingleSignOn(config) ? 'LoginOptions' : 'Login';
    // Loads the next screen first: both have the logo in the same place, where it must not flicker.
    await prepareScreen(name);
    if (!isLatest()) {
        return;
    }
    const title = {id: name === 'Login' ? 'mobile.routes.login' : 'mobile.routes.loginOptions'} as const;
    if (canChangeServer) {
        goToScreen(name, title);
    } else {
        resetToScreen(name, title, {}, {topBar: {visible: false}});
    }
}

/**
 * Returns `connect`, which connects to a chat server and then opens the login. Each attempt cancels the one before, and
 * removes the data of the last server from the device. Without `allowOtherServers`, retries until the server responds.
 */
export function useConnection(allowOtherServers: boolean) {
    const text = useText();
    const dispatch = useDispatch();
    const [connecting, setConnecting] = useState(false);
    const [error, setError] = useShownError();
    const [beginAttempt] = useState(latestOnly);

    const connect = async (address: string) => {
        const isLatest = beginAttempt();
        setError(undefined);
        setConnecting(true);
        await dispatch(resetState());
        let result = await dispatch(pingServer(address, isLatest));
        if (!result.data && isLatest()) {
            setConnecting(false);
            setError(describeFailure(result.error, text));
        }
        // A user who can't choose another server waits until this one responds.
        while (!result.data && isLatest() && !allowOtherServers) {
            await wait(SHORT_DELAY_MS);
            result = await dispatch(pingServer(address, isLatest));
        }
        if (!result.data || !isLatest()) {
            return;
        }
        dispatch(resetPing());
        await dispatch(configureAnalytics());
        await handleLoginOptions(result.data, allowOtherServers && !BuildConfig.AutoSelectServerUrl, isLatest);
    };
    const cancel = () => {
        beginAttempt();
        setConnecting(false);
    };
    return {connecting, connect, cancel, error, setError};
}
