import type {AppStateStatus} from '@platform/app_state';
import {authenticate, isDeviceSecure, isTrustedDevice} from '@platform/device_security';
import {getConfig} from '@platform/managed_config';
import {blurAppScreen, coverScreens, quitApp} from '@platform/screen_cover';
import {setServerUrl} from '@/actions/server/server_url';
import {BuildConfig} from '@/config';
import {getTextIn} from '@/i18n/locales';
import type {MessageId} from '@/i18n/messages';
import {Alert} from '@/navigation/alert';
import {getCurrentLocale} from '@/store/selectors/settings/i18n';
import {getStore} from '@/store/store_holder';
import {appServices} from './app_services';

/** Applies what the build and whoever manages the device lay down for the app. */
class ManagedConfig {
    enabled = false;
    performingAuthentication = false;
    previousAppState: AppStateStatus | null = null;
    inAppPinCode = false;
    blurApplicationScreen = false;
    jailbreakProtection = false;
    vendor: string | null = null;
    allowOtherServers = true;
    emmServerUrl: string | null = null;
    /** In milliseconds. */
    inBackgroundSince: number | null = null;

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

    /** Keeps the screens covered until the device has made sure of its user. Tells whether the app may be used. */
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
                await authenticate({reason: this.say('mobile.managed.secured_by')});
            } catch {
                quitApp();
                return false;
            }
        }
        coverScreens('locked', false);
        this.performingAuthentication = false;
        return true;
    }

    checkIfDeviceIsTrusted(): void {
        if (!isTrustedDevice()) {
            Alert.alert(
                this.say('mobile.managed.blocked_by'),
                this.say('mobile.managed.jailbreak'),
                [{text: this.say('mobile.managed.exit'), style: 'destructive', onPress: quitApp}],
                {cancelable: false},
            );
        }
    }

    showNotSecuredAlert(): Promise<void> {
        return new Promise(resolve =>
            Alert.alert(
                this.say('mobile.managed.blocked_by'),
                this.say('mobile.managed.not_secured.android'),
                [{text: this.say('mobile.managed.exit'), style: 'cancel', onPress: resolve}],
                {cancelable: false},
            ),
        );
    }

    private say(id: MessageId): string {
        const text = getTextIn(getCurrentLocale(getStore().getState()), id);
        return text.replace('{vendor}', () => this.vendor ?? '');
    }
}

export const ManagedConfigService = new ManagedConfig();
