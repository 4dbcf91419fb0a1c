import {type AppStateStatus, currentPageState} from '@platform/app_state';
import {authenticate, isDeviceSecure, isTrustedDevice} from '@platform/device_security';
import {getConfig, type ManagedConfig as ManagedSettings} from '@platform/managed_config';
import {blurAppScreen, coverScreens, quitApp, removeNotice, showNotice} from '@platform/screen_cover';
import {setServerUrl} from '@/actions/server/server_url';
import {BuildConfig} from '@/config';
import {loadText} from '@/i18n/locales';
import type {MessageId} from '@/i18n/messages';
import {Alert} from '@/navigation/alert';
import {getCurrentLocale} from '@/store/selectors/settings/i18n';
import {getStore} from '@/store/store_holder';
import {appServices} from './app_services';

/** After a longer time in the background, the device has to authenticate its user again. */
const AUTHENTICATION_GRACE_MS = 5000;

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
    /** When the app went to the background, in milliseconds. Null once it has returned. */
    inBackgroundSince: number | null = null;
    /** Whether only the device's prompt can unlock the app, however short the next absence is. */
    private isPromptDue = false;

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
        this.applyProtection(settings, 'Halvane');
        if (!(await appServices.credentials.getAppCredentials())) {
            this.emmServerUrl = settings.serverUrl ?? null;
            this.allowOtherServers &&= settings.allowOtherServers !== 'false';
        }
        if (this.emmServerUrl) {
            getStore().dispatch(setServerUrl(this.emmServerUrl));
        }
        return true;
    }

    /** Applies the settings that protect the app's content from others. */
    applyProtection(settings: ManagedSettings, defaultVendor: string): void {
        this.inAppPinCode = settings.inAppPinCode === 'true';
        this.blurApplicationScreen = settings.blurApplicationScreen === 'true';
        this.jailbreakProtection = settings.jailbreakProtection === 'true';
        this.vendor = settings.vendor || defaultVendor;
        if (this.blurApplicationScreen) {
            blurAppScreen(true);
        }
    }

    /** Call this when the page is hidden. Locks the app if the organisation wants that. */
    handleBackground(): void {
        this.inBackgroundSince = Date.now();
        if (this.inAppPinCode) {
            coverScreens('locked');
        }
    }

    /** Call this when the page is shown. Unlocks the app, after a longer absence only with the device's prompt. */
    async handleForeground(): Promise<void> {
        const {inAppPinCode, inBackgroundSince, performingAuthentication} = this;
        this.inBackgroundSince = null;
        // The device's prompt may have hidden the page itself. It must not open a second one, even if it was cancelled.
        if (performingAuthentication || inBackgroundSince === null) {
            return;
        }
        if (inAppPinCode) {
            await this.handleAuthentication(Date.now() - inBackgroundSince >= AUTHENTICATION_GRACE_MS);
        } else {
            // The management may have withdrawn the setting meanwhile.
            coverScreens('locked', false);
        }
    }

    /**
     * Locks the app until the device has authenticated its user. If that fails, shows why, with a button that asks again.
     * Without `prompt`, a device with a screen lock is enough, unless the last prompt has failed. Resolves to whether the
     * app may be used.
     */
    async handleAuthentication(prompt = true): Promise<boolean> {
        this.performingAuthentication = true;
        this.isPromptDue ||= prompt;
        coverScreens('locked');
        removeNotice();
        const isSecure = await isDeviceSecure();
        const isConfirmed = isSecure && (!this.isPromptDue || (await this.confirmUser()));
        this.performingAuthentication = false;
        if (!isConfirmed) {
            this.inBackgroundSince = null;
            await (isSecure
                ? this.showOnLock('mobile.managed.secured_by', 'mobile.managed.locked')
                : this.showNotSecuredAlert());
            return false;
        }
        this.isPromptDue = false;
        if (currentPageState() === 'active') {
            coverScreens('locked', false);
        } else {
            this.inBackgroundSince = Date.now();
        }
        return true;
    }

    private async confirmUser(): Promise<boolean> {
        const text = await this.loadText();
        return authenticate({reason: text('mobile.managed.secured_by')}).then(
            () => true,
            () => false,
        );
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

    /** Says that the device needs a screen lock. */
    showNotSecuredAlert(): Promise<void> {
        return this.showOnLock('mobile.managed.blocked_by', 'mobile.managed.not_secured.android');
    }

    /** A page can't close itself, so the locked app says why it is locked. */
    private async showOnLock(title: MessageId, reason: MessageId): Promise<void> {
        const text = await this.loadText();
        showNotice({
            title: text(title),
            text: text(reason),
            button: text('mobile.failed_network_action.retry'),
            onPress: () => this.handleAuthentication(),
        });
    }

    /** Texts in the user's language that name the vendor. */
    private async loadText(): Promise<(id: MessageId) => string> {
        const text = await loadText(getCurrentLocale(getStore().getState()));
        return id => text(id, {vendor: this.vendor});
    }
}

/**
 * Holds the settings of the build and of the organisation that manages the device, and locks the app. `startApp`,
 * `AppLifecycleHandler` and the share page tell it when the user arrives and leaves.
 */
export const ManagedConfigService = new ManagedConfig();
