/*
 * Checks which locale a language tag ends up in, and that its texts come from there.
 */
import {expect, it} from 'vitest';
import {getTextIn, loadLocale} from './locales';

it.each([
    ['en-AU', 'en-AU', 'Favourites'],
    ['en-GB', 'en', 'Favorites'],
    ['pt-PT', 'en', 'Favorites'],
    ['zh-Hant-TW', 'en', 'Favorites'],
    ['de_DE', 'en', 'Favorites'],
    ['constructor', 'en', 'Favorites'],
])('shows "%s" in the locale "%s"', async (language, locale, favorites) => {
    // Loading comes first, because `getTextIn` would answer "en-AU" with the English "Favorites"
    // before that.
    expect(await loadLocale(language)).toBe(locale);
    expect(getTextIn(language, 'sidebar.favorites')).toBe(favorites);
});
