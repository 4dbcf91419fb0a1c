import {formatMessage} from './format_message';
import {type MessageId, sourceCatalog, type TranslationCatalog} from './messages';
import type {FormatText} from './use_text';

/*
 * This folder holds the translations, and formats texts, dates, durations and lists for a locale. This file loads the
 * catalogs on demand. Components get texts from `useText`, other code from `getFormatText`.
 */

export const DEFAULT_LOCALE = 'en';

const TAGS = [
    'bg',
    'de',
    'en',
    'en-AU',
    'es',
    'fr',
    'hu',
    'it',
    'ja',
    'ko',
    'nl',
    'pl',
    'pt-BR',
    'ro',
    'ru',
    'sv',
    'tr',
    'uk',
    'zh-CN',
    'zh-TW',
] as const;

export type Locale = (typeof TAGS)[number];

/** The locales for which the app has translations. */
export const SupportedLocales = Object.fromEntries(TAGS.map(tag => [tag, tag])) as {[T in Locale]: T};

const isSupported = (tag: string): tag is Locale => Object.hasOwn(SupportedLocales, tag);

/**
 * Returns the locale for a language tag: "de" for "de-AT", "pt-BR" for "pt-BR". The app may have no translations for
 * it.
 */
export const getLocaleFromLanguage = (language: string): string =>
    isSupported(language) ? language : (language.split('-')[0] ?? language);

const files = import.meta.glob<TranslationCatalog>('./catalogs/*.json', {import: 'default'});
const loaded = new Map<string, TranslationCatalog>();

const getFile = (locale: string) => files[`./catalogs/${locale}.json`];

/**
 * Returns the locale in which a language is shown: English if it has no catalog. Undefined until the catalog is loaded.
 */
export function findLocale(language: string): string | undefined {
    const locale = getLocaleFromLanguage(language);
    if (loaded.has(locale)) {
        return locale;
    }
    return getFile(locale) ? undefined : DEFAULT_LOCALE;
}

/** Loads a language's catalog. Returns the locale in which the language is shown: English if loading failed. */
export async function loadLocale(language: string): Promise<string> {
    const locale = getLocaleFromLanguage(language);
    const catalog = loaded.get(locale) ?? (await getFile(locale)?.().catch(() => undefined));
    if (catalog) {
        loaded.set(locale, catalog);
    }
    return findLocale(language) ?? DEFAULT_LOCALE;
}

/** Returns the catalog of exactly this locale, or the English one if it is missing or not loaded. */
export const getTranslations = (locale: string): TranslationCatalog => loaded.get(locale) ?? sourceCatalog;

/**
 * Returns a text without formatting it: the English one until the language's catalog is loaded, and undefined if that
 * catalog lacks the text.
 */
export const getLocalizedMessage = (language: string, id: MessageId): string | undefined =>
    getTranslations(getLocaleFromLanguage(language))[id];

/**
 * Formats a text in a language, or `defaultText` if the catalog lacks it. English is used until the catalog is loaded.
 * Returns a list of parts, because values can be elements.
 */
export function formatTextIn<T>(
    language: string,
    id: MessageId,
    values: Record<string, T>,
    defaultText = sourceCatalog[id],
): Array<string | T> {
    const text = getLocalizedMessage(language, id);
    const locale = text === undefined ? undefined : findLocale(language);
    return formatMessage(text ?? defaultText, values, locale ?? DEFAULT_LOCALE);
}

/** Like `formatTextIn`, but returns a string. */
export const getTextIn: (language: string, ...text: Parameters<FormatText>) => string = (language, id, values = {}) =>
    formatTextIn(language, id, values).join('');

/**
 * Loads a language, and returns the function that formats its texts, which are in English if loading failed. For code
 * outside of the screens.
 */
export async function loadText(language: string): Promise<FormatText> {
    await loadLocale(language);
    return (id, values) => getTextIn(language, id, values);
}
