import type {AppStateStatus} from '@platform/app_state';
import {authenticate, isDeviceSecure, isTrustedDevice} from '@platform/device_security';
import {getConfig} from '@platform/managed_config';
import {blurAppScreen, coverScreens, quitApp} from '@platform/screen_cover';
import {setServerUrl} from '@/actions/server/server_url';
import {BuildConfig} from '@/config';
import {loadText} from '@/i18n/locales';
import type {MessageId} from '@/i18n/messages';
import {Alert} from '@/navigation/alert';
import {getCurrentLocale} from '@/store/selectors/settings/i18n';
import {getStore} from '@/store/store_holder';
import {appServices} from './app_services';

class ManagedConfig {
    enabled = false;
    performingAuthentication = false;
    previousAppState: AppStateStatus | null = null;
    inAppPinCode = false;
    blurApplicationScreen = false;
    jailbreakProtection = false;
    /** The name in the messages about the device's management. */
    vendor: string | null = null;
    allowOtherServers = true;
    /** The server that the management prescribes. Not updated while a user is signed in. */
    emmServerUrl: string | null = null;
    /** When the app went to the background, in milliseconds. */
    inBackgroundSince: number | null = null;

    /**
     * Reads the settings. Applies the server's address and the hiding of screens in the background, and stores the
     * others here. Call it again when the settings have changed. Does nothing during an authentication.
     */
    async handleManagedConfig(): Promise<true> {
        if (this.performingAuthentication) {
            return true;
        }
        if (BuildConfig.AutoSelectServerUrl) {
            getStore().dispatch(setServerUrl(BuildConfig.DefaultServerUrl));
            this.allowOtherServers = false;
        }
        const settings = await getConfig();
        if (!Object.keys(settings).length) {
            return true;
        }
        this.enabled = true;
        this.inAppPinCode = settings.inAppPinCode === 'true';
        this.blurApplicationScreen = settings.blurApplicationScreen === 'true';
        this.jailbreakProtection = settings.jailbreakProtection === 'true';
        this.vendor = settings.vendor || 'Halvane';
        if (!(await appServices.credentials.getAppCredentials())) {
            this.emmServerUrl = settings.serverUrl ?? null;
            this.allowOtherServers &&= settings.allowOtherServers !== 'false';
        }
        if (this.blurApplicationScreen) {
            blurAppScreen(true);
        }
        if (this.emmServerUrl) {
            getStore().dispatch(setServerUrl(this.emmServerUrl));
        }
        return true;
    }

    /**
     * Covers the screens until the device has authenticated its user, and closes the app if that fails. Without
     * `prompt`, a device with a screen lock is enough. Resolves to whether the app may be used.
     */
    async handleAuthentication(prompt = true): Promise<boolean> {
        this.performingAuthentication = true;
        coverScreens('locked');
        if (!(await isDeviceSecure())) {
            await this.showNotSecuredAlert();
            quitApp();
            return false;
        }
        if (prompt) {
            try {
                const text = await this.loadText();
                await authenticate({reason: text('mobile.managed.secured_by')});
            } catch {
                quitApp();
                return false;
            }
        }
        coverScreens('locked', false);
        this.performingAuthentication = false;
        return true;
    }

    /** If the system of the device was modified, shows an alert whose only button closes the app. */
    async checkIfDeviceIsTrusted(): Promise<void> {
        if (!isTrustedDevice()) {
            const text = await this.loadText();
            Alert.alert(
                text('mobile.managed.blocked_by'),
                text('mobile.managed.jailbreak'),
                [{text: text('mobile.managed.exit'), style: 'destructive', onPress: quitApp}],
                {cancelable: false, staysAfterSignOut: true},
            );
        }
    }

    /** Says that the device needs a screen lock. Resolves when the user closes the message. */
    async showNotSecuredAlert(): Promise<void> {
        const text = await this.loadText();
        return new Promise(resolve =>
            Alert.alert(
                text('mobile.managed.blocked_by'),
                text('mobile.managed.not_secured.android'),
                [{text: text('mobile.managed.exit'), style: 'cancel', onPress: resolve}],
                {cancelable: false, staysAfterSignOut: true},
            ),
        );
    }

    /** Texts in the user's language that name the vendor. */
    private async loadText(): Promise<(id: MessageId) => string> {
        const text = await loadText(getCurrentLocale(getStore().getState()));
        return id => text(id, {vendor: this.vendor});
    }
}

/**
 * Holds the settings of the build and of the organisation that manages the device. It applies only the server's address
 * and the hiding of screens in the background. `startApp` and `AppLifecycleHandler` read the other settings, and call
 * `handleAuthentication` and `checkIfDeviceIsTrusted` accordingly.
 */
export const ManagedConfigService = new ManagedConfig();
