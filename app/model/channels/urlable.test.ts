import {expect, it} from 'vitest';
import {latinise} from '@/utils/accents';
import {cleanUpUrlable} from './urlable';

it.each([
    ['Crème brûlée', 'Creme brulee'],
    ['Æsir, Straße, of\uFB01ce', 'AEsir, Strasse, office'],
    ['Þ ð ŋ ə 渋谷 👍🏽', 'Þ ð ŋ ə 渋谷 👍🏽'],
    ['e\u0301 A-z_9!', 'e\u0301 A-z_9!'],
])('writes %s plainly', (text, plain) => {
    expect(latinise(text)).toBe(plain);
});

it.each([
    ['Équipe  Été!', 'equipe-ete'],
    ['a  b  c', 'a-b--c'],
    ['渋谷', ''],
])('builds the URL name of %s', (displayName, name) => {
    expect(cleanUpUrlable(displayName)).toBe(name);
});
