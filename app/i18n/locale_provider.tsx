import {createContext, type ReactNode, useContext, useEffect} from 'react';
import {DEFAULT_LOCALE, getSpokenLocale} from './locales';

const LocaleContext = createContext<string>(DEFAULT_LOCALE);

/** Lets everything below speak one language, dates and numbers included. Its texts must have been loaded. */
export function LocaleProvider({locale, children}: {locale: string; children: ReactNode}) {
    const spoken = getSpokenLocale(locale);
    useEffect(() => {
        // Screen readers choose their voice by it.
        document.documentElement.lang = spoken;
    }, [spoken]);
    return <LocaleContext value={spoken}>{children}</LocaleContext>;
}

export const useLocale = (): string => useContext(LocaleContext);
