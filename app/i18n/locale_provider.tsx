import {createContext, type ReactNode, useContext} from 'react';
import {DEFAULT_LOCALE} from './locales';

const LocaleContext = createContext<string>(DEFAULT_LOCALE);

/** Servers keep whatever was once chosen as a user's language, and formatters refuse a malformed tag. */
function wellFormed(locale: string): string {
    try {
        return Intl.getCanonicalLocales(locale)[0] ?? DEFAULT_LOCALE;
    } catch {
        return DEFAULT_LOCALE;
    }
}

/** Lets everything below speak one language. Its texts must have been loaded. */
export const LocaleProvider = ({locale, children}: {locale: string; children: ReactNode}) => (
    <LocaleContext value={wellFormed(locale)}>{children}</LocaleContext>
);

export const useLocale = (): string => useContext(LocaleContext);
