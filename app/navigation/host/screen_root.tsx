import {type ReactNode, useEffect, useState} from 'react';
import {Client4} from '@/client/client4';
import {LocaleProvider} from '@/i18n/locale_provider';
import {getLocaleFromLanguage, hasTranslations, loadTranslations} from '@/i18n/locales';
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

/** A change of language builds everything anew, once its texts are there. */
function Language({children}: {children: ReactNode}) {
    const locale = useSelector(getCurrentLocale);
    const wanted = getLocaleFromLanguage(locale);
    const [language, setLanguage] = useState(hasTranslations(wanted) ? wanted : undefined);
    useEffect(() => Client4.setAcceptLanguage(locale), [locale]);
    useEffect(() => {
        let latest = true;
        loadTranslations(wanted).then(() => latest && setLanguage(wanted));
        return () => {
            latest = false;
        };
    }, [wanted]);
    return (
        language && (
            <LocaleProvider key={language} locale={language}>
                {children}
            </LocaleProvider>
        )
    );
}
