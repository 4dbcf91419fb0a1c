import {createContext, type ReactNode, useContext, useEffect} from 'react';
import {DEFAULT_LOCALE} from './locales';

const LocaleContext = createContext<string>(DEFAULT_LOCALE);

/** Sets the locale of all texts, dates and numbers below: one that `loadLocale` or `findLocale` returned. */
export function LocaleProvider({locale, children}: {locale: string; children: ReactNode}) {
    useEffect(() => {
        // Screen readers choose their voice by it.
        document.documentElement.lang = locale;
    }, [locale]);
    return <LocaleContext value={locale}>{children}</LocaleContext>;
}

export const useLocale = (): string => useContext(LocaleContext);
