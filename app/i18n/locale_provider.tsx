import {createContext, type ReactNode, useContext, useEffect} from 'react';
import {DEFAULT_LOCALE} from './locales';

const LocaleContext = createContext<string>(DEFAULT_LOCALE);

/**
 * Sets the locale for all components below, and the language of the page. The locale must come from `loadLocale` or
 * `findLocale`.
 */
export function LocaleProvider({locale, children}: {locale: string; children: ReactNode}) {
    useEffect(() => {
        // Screen readers choose their voice by this attribute.
        document.documentElement.lang = locale;
    }, [locale]);
    return <LocaleContext value={locale}>{children}</LocaleContext>;
}

export const useLocale = (): string => useContext(LocaleContext);
