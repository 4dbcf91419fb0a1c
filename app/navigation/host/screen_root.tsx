import {type ReactNode, useEffect, useState} from 'react';
import {Client4} from '@/client/client4';
import {LocaleProvider} from '@/i18n/locale_provider';
import {findLocale, loadLocale} from '@/i18n/locales';
import {StoreProvider, useSelector} from '@/store/react';
import {getCurrentLocale} from '@/store/selectors/settings/i18n';
import type {AppStore} from '@/store/store';

const RETRY_DELAY_MS = 3000;

/** Provides the store and the user's language to the screens, and renders them once the language is loaded. */
export function ScreenRoot({store, children}: {store: AppStore; children: ReactNode}) {
    return (
        <StoreProvider store={store}>
            <Language>{children}</Language>
        </StoreProvider>
    );
}

/** Sets the language of the app. The last one stays until the texts of a new one are loaded. */
function Language({children}: {children: ReactNode}) {
    const language = useSelector(getCurrentLocale);
    const [locale, setLocale] = useState(() => findLocale(language));
    useEffect(() => Client4.setAcceptLanguage(language), [language]);
    useEffect(() => {
        let isLatest = true;
        let retry: ReturnType<typeof setTimeout>;
        const load = async () => {
            const found = await loadLocale(language);
            if (!isLatest) {
                return;
            }
            setLocale(found);
            // If loading failed, the app is in English until a later attempt succeeds.
            if (!findLocale(language)) {
                retry = setTimeout(load, RETRY_DELAY_MS);
            }
        };
        load();
        return () => {
            isLatest = false;
            clearTimeout(retry);
        };
    }, [language]);
    return locale && <LocaleProvider locale={locale}>{children}</LocaleProvider>;
}
