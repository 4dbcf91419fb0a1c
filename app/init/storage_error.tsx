/*
 * Builds a screen that works without the store: the texts follow the device's first locale, the
 * theme comes from the initial state, and the alert host is all that gets rendered.
 */
import {DatabaseInUseError} from '@platform/database';
import {deviceLocales} from '@platform/device';
import {createRoot} from 'react-dom/client';
import {LocaleProvider} from '@/i18n/locale_provider';
import {loadLocale, loadText} from '@/i18n/locales';
import {Alert} from '@/navigation/alert';
import {AlertHost} from '@/navigation/host/alert_host';
import {initialState} from '@/store/initial_state';
import {getTheme} from '@/store/selectors/settings/theme';
import {showTheme} from '@/styles/theme';

/** Shows an error message in place of the app when the storage can't be opened. Its button reloads the page. */
export async function showStorageError(error: unknown): Promise<undefined> {
    const locale = await loadLocale(deviceLocales()[0] ?? '');
    const text = await loadText(locale);
    // It can't be dismissed, because there is no app behind it to return to.
    Alert.alert(
        text('mobile.storage_error.title'),
        text(error instanceof DatabaseInUseError ? 'mobile.storage_error.in_use' : 'mobile.storage_error.description'),
        [{text: text('mobile.failed_network_action.retry'), onPress: () => location.reload()}],
        {cancelable: false},
    );
    // Saved preferences are out of reach here, so the theme is the one that the initial state
    // yields.
    showTheme(getTheme(initialState));
    createRoot(document.getElementById('root') ?? document.body).render(
        <LocaleProvider locale={locale}>
            <AlertHost />
        </LocaleProvider>,
    );
}
