import {onNetworkChange} from '@platform/network';
import {type ReactNode, useEffect, useState} from 'react';
import {Client4} from '@/client/client4';
import {LocaleProvider} from '@/i18n/locale_provider';
import {findLocale, loadLocale} from '@/i18n/locales';
import {AppEventEmitter} from '@/model/events';
import {StoreProvider, useSelector} from '@/store/react';
import {getCurrentLocale} from '@/store/selectors/settings/i18n';
import type {AppStore} from '@/store/store';
import {Alert} from '../alert';
import {answerTeamEvents} from '../team_events';

/** What every screen lives in: the store and the texts of the user's language. */
export function ScreenRoot({store, children}: {store: AppStore; children: ReactNode}) {
    useEffect(() => answerTeamEvents(store), [store]);
    useEffect(() => AppEventEmitter.on('NAVIGATION_RESET', reason => reason && Alert.alert('', reason)), []);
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
        const load = () => loadLocale(language).then(found => isLatest && setLocale(found));
        load();
        // If loading failed, the app is in English until the network is back.
        const stop = onNetworkChange(load);
        return () => {
            isLatest = false;
            stop();
        };
    }, [language]);
    return locale && <LocaleProvider locale={locale}>{children}</LocaleProvider>;
}
