/*
 * Checks that a hyphen starts no new word, while a line break does.
 */
import {expect, it} from 'vitest';
import {toTitleCase} from './title_case';

it('capitalises each word, and keeps the spaces', () => {
    expect(toTitleCase(' hello  wORLD-foo\n2nd')).toBe(' Hello  World-foo\n2nd');
});
