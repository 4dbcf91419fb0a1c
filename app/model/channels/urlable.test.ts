/*
 * Checks how accents are replaced, and how display names become URL names.
 */
import {expect, it} from 'vitest';
import {latinise} from '@/utils/accents';
import {cleanUpUrlable} from './urlable';

it.each([
    ['Crème brûlée', 'Creme brulee'],
    ['Æsir, Straße, of\uFB01ce', 'AEsir, Strasse, office'],
    ['Þ ð ŋ ə 渋谷 👍🏽', 'Þ ð ŋ ə 渋谷 👍🏽'],
    ['e\u0301 A-z_9!', 'e\u0301 A-z_9!'],
])('replaces the accented letters of %s', (text, plain) => {
    expect(latinise(text)).toBe(plain);
});

// "a - b - c" first becomes "a---b---c", since each space or hyphen gives one hyphen. Then only
// the first run shrinks.
it.each([
    ['  Blue  Sky! ', 'blue-sky'],
    ['a - b - c', 'a-b---c'],
    ['-x-', 'x'],
    ['R&D: team #1', 'rd-team-1'],
    ['Équipe  Été_2', 'equipe-ete_2'],
    ['渋谷', ''],
])('builds the URL name of "%s"', (displayName, name) => {
    expect(cleanUpUrlable(displayName)).toBe(name);
});
