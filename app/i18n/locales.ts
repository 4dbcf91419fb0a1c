import type {TextValues} from './format_message';
import {formatMessage} from './format_message';
import {type MessageId, sourceCatalog, type TranslationCatalog} from './messages';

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

/** The locales that the app can speak. */
export const SupportedLocales = Object.fromEntries(TAGS.map(tag => [tag, tag])) as {[T in Locale]: T};

const isSupported = (tag: string): tag is Locale => Object.hasOwn(SupportedLocales, tag);

/** The locale that serves a language tag: "de" for "de-AT", "pt-BR" for itself. */
export const getLocaleFromLanguage = (language: string): string =>
    isSupported(language) ? language : (language.split('-')[0] ?? language);

const files = import.meta.glob<TranslationCatalog>('./catalogs/*.json', {import: 'default'});
const loaded = new Map<string, TranslationCatalog>();

const fileOf = (locale: string) => files[`./catalogs/${locale}.json`];

/** Whether a locale's texts are there already, or come with the app. */
export const hasTranslations = (locale: string): boolean => loaded.has(locale) || !fileOf(locale);

/** Fetches a locale's texts, so that `getTranslations` has them. A locale without any stays with English. */
export async function loadTranslations(locale: string): Promise<void> {
    const catalog = loaded.has(locale) ? undefined : await fileOf(locale)?.().catch(() => undefined);
    if (catalog) {
        loaded.set(locale, catalog);
    }
}

/** The locale itself when its texts were loaded, and else the one that stands in for it. */
export const getSpokenLocale = (locale: string): string => (loaded.has(locale) ? locale : DEFAULT_LOCALE);

/** The texts of exactly this locale, English ones for any that was not loaded. */
export const getTranslations = (locale: string): TranslationCatalog => loaded.get(locale) ?? sourceCatalog;

/** A text as it stands in the catalog, for places outside the screens. */
export const getLocalizedMessage = (language: string, id: MessageId): string | undefined =>
    getTranslations(getLocaleFromLanguage(language))[id];

/** The same, in English where the catalog lacks it, and filled with the values if there are any. */
export function getTextIn(language: string, id: MessageId, values?: TextValues): string {
    const text = getLocalizedMessage(language, id) ?? sourceCatalog[id];
    return values ? formatMessage(text, values, getLocaleFromLanguage(language)).join('') : text;
}
