import {expect, it} from 'vitest';
import {getSpokenLocale, getTextIn} from './locales';

it.each(['en', 'ja', 'de_DE', 'constructor'])('a locale without texts, such as "%s", counts as English does', locale =>
    expect(getTextIn(getSpokenLocale(locale), 'threads.replies', {count: 1})).toBe('1 reply'),
);
