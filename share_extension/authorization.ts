import {onPageStateChange} from '@platform/app_state';
import {authenticate, isDeviceSecure} from '@platform/device_security';
import {getConfig} from '@platform/managed_config';
import {canReadShares, leaveSharePage, reserveShare} from '@platform/shared_content';
import {readSession} from '@/actions/session/credentials_store';
import type {FormatText} from '@/i18n/use_text';
import {appServices} from '@/init/app_services';
import {ManagedConfigService} from '@/init/managed_config_service';
import {Alert} from '@/navigation/alert';
import {HalvaneShare} from './halvane_share';

const showNotSecured = (text: FormatText, vendor: string | null): Promise<void> =>
    new Promise(resolve =>
        Alert.alert(text('mobile.managed.blocked_by', {vendor}), text('mobile.managed.not_secured.android'), [
            {text: text('mobile.managed.exit'), style: 'cancel', onPress: resolve},
        ]),
    );

/** Applies the policy of a managed device, which may require the user to unlock the app. */
async function isUserConfirmed(text: FormatText): Promise<boolean> {
    ManagedConfigService.applyProtection(await getConfig(), 'Corvantis');
    const {inAppPinCode, vendor} = ManagedConfigService;
    if (!inAppPinCode) {
        return true;
    }
    const values = {vendor};
    try {
        if (await isDeviceSecure()) {
            await authenticate({reason: text('mobile.managed.secured_by', values)});
            return true;
        }
    } catch {
        return false;
    }
    await showNotSecured(text, vendor);
    return false;
}

/**
 * Returns whether the user is signed in, and restores the client's session. If a managed device requires an unlock that
 * fails, the share is discarded and the page is closed. It is also closed if the share belongs to another user.
 */
export async function isAuthorized(text: FormatText): Promise<boolean> {
    if (!(await isUserConfirmed(text))) {
        HalvaneShare.close(null);
        return false;
    }
    onPageStateChange(state =>
        state === 'active' ? ManagedConfigService.handleForeground() : ManagedConfigService.handleBackground(),
    );
    const credentials = await appServices.credentials.getAppCredentials();
    const isReserved = reserveShare(credentials ? readSession(credentials).userId : '');
    if (credentials && !isReserved) {
        leaveSharePage();
        return false;
    }
    return credentials !== null;
}

/** Returns whether the browser lets the page read what was shared. */
export const permissionEnabled = canReadShares;
