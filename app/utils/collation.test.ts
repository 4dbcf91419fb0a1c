/*
 * Checks numeric sorting, also for tags such as "pt_BR", which `Intl.Collator` rejects with an
 * error.
 */
import {expect, it} from 'vitest';
import {collator} from './collation';

it.each(['en', 'sv', '', 'pt_BR', 'no such tag'])('sorts numbers by their value in the locale "%s"', locale => {
    expect(['10', 'b', '9', 'Ä'].sort(collator(locale).compare)[0]).toBe('9');
});
