/*
 * Starts the share page: it fills a store from the state on the device, then renders the navigator
 * inside the providers for the store, the locale and failures. Nothing is rendered until
 * `loadStoredState` has resolved to a locale, so the components below find a hydrated store.
 * Changes live in memory, because the storage that the store gets drops all writes. A failing
 * component leads to an alert with a button that closes the page.
 */
import {colorStatusBar} from '@platform/status_bar';
import {type ReactNode, useEffect, useState} from 'react';
import {EmptyState} from '@/components/kit/states/empty_state';
import {LocaleProvider} from '@/i18n/locale_provider';
import {loadLocale} from '@/i18n/locales';
import {useText} from '@/i18n/use_text';
import {appServices} from '@/init/app_services';
import {followSignIns} from '@/init/follow_sign_ins';
import {keepPlaceOfTab} from '@/init/place_of_tab';
import {THEMES} from '@/model/themes/themes';
import {Alert} from '@/navigation/alert';
import {Announcer} from '@/navigation/announcer';
import {AlertHost} from '@/navigation/host/alert_host';
import {Boundary, FailureContext} from '@/navigation/host/boundary';
import {captureException, initializeSentry, LOGGER_EXTENSION} from '@/store/crash_reporting';
import {createKeyValueStorageAdapter, type KeyValueStorageAdapter} from '@/store/persistence/storage_adapter';
import {StoreProvider} from '@/store/react';
import {getCurrentLocale} from '@/store/selectors/settings/i18n';
import {configureStore, waitForHydration} from '@/store/store';
import {getStore} from '@/store/store_holder';
import {showTheme} from '@/styles/theme';
import {HalvaneShare} from './halvane_share';
import {ShareNavigator} from './share_navigator';

/** Only the app itself writes the stored state, as it may be open in another tab. */
const readOnly = (storage?: KeyValueStorageAdapter): KeyValueStorageAdapter => ({
    // Without a storage, reads give undefined, as if nothing had been stored.
    getItem: async key => storage?.getItem(key),
    // Writes and removals resolve without doing anything, so code that awaits them carries on as
    // usual.
    setItem: async () => undefined,
    removeItem: async () => undefined,
});

/** Returns the user's locale. */
async function loadStoredState(): Promise<string> {
    // A storage that can't be opened doesn't stop the page: it becomes undefined, which `readOnly`
    // accepts.
    const storage = await createKeyValueStorageAdapter().catch(() => undefined);
    const {store} = configureStore(readOnly(storage), appServices);
    followSignIns(store);
    // Hydration reports through a callback, which the promise turns into a step to wait for. The
    // locale below is read from the state, so it has to come after this.
    await new Promise<void>(resolve => waitForHydration(store, resolve));
    keepPlaceOfTab(store);
    // Not the user's theme: each team can have its own, and the share can go to any of them.
    showTheme(THEMES.denim);
    colorStatusBar(THEMES.denim.sidebarHeaderBg);
    // The result becomes the root's `locale`, which is what lets the page render.
    return loadLocale(getCurrentLocale(store.getState()));
}

/** Offers to close the page if a component fails. */
function ShareErrorBoundary({children}: {children: ReactNode}) {
    const text = useText();
    useEffect(initializeSentry, []);
    // Reports the error together with the store as it is at that moment, then shows the alert.
    // Closing is the one choice offered, since the components inside the boundary have been
    // replaced by its fallback.
    const onFailure = (error: unknown) => {
        captureException(error, LOGGER_EXTENSION, getStore());
        Alert.alert(
            text('mobile.share_extension.error_title'),
            text('mobile.share_extension.error_message'),
            [{text: text('mobile.share_extension.error_close'), onPress: () => HalvaneShare.close(null)}],
            {cancelable: false},
        );
    };
    // `AlertHost` stands outside this boundary in the root, so the alert can still appear after
    // the children have failed.
    return (
        <FailureContext value={onFailure}>
            <Boundary fallback={<EmptyState title={text('mobile.failed_network_action.teams_title')} />}>
                {children}
            </Boundary>
        </FailureContext>
    );
}

/** The share page, with the state that the app has stored. Changes of that state are not stored. */
export function ShareExtensionRoot() {
    const [locale, setLocale] = useState<string>();
    useEffect(() => {
        loadStoredState().then(setLocale);
    }, []);
    // `getStore` is first called here once there is a locale, which means after `loadStoredState`
    // has configured the store.
    return (
        locale && (
            <StoreProvider store={getStore()}>
                <LocaleProvider locale={locale}>
                    <ShareErrorBoundary>
                        <ShareNavigator />
                    </ShareErrorBoundary>
                    <AlertHost />
                    <Announcer />
                </LocaleProvider>
            </StoreProvider>
        )
    );
}
