import {expect, it} from 'vitest';
import {getTextIn, loadLocale} from '../locales';
import type {TranslationCatalog} from '../messages';
import {findFaults} from './find_faults';
import {catalogRules, type TranslatedLocale} from './rules';

const catalogs = import.meta.glob<TranslationCatalog>('./*.json', {import: 'default', eager: true});

it.each(Object.keys(catalogRules) as TranslatedLocale[])('the "%s" catalog matches the English one', tag => {
    const catalog = catalogs[`./${tag}.json`];
    expect(catalog && findFaults(tag, catalog)).toEqual([]);
});

it('uses English plurals for texts that a catalog lacks', async () => {
    expect(await loadLocale('uk')).toBe('uk');
    expect(getTextIn('uk', 'friendly_date.daysAgo', {count: 21})).toBe('21 days ago');
});
