/*
 * Checks how users are named, split into searchable texts and found. `ann` is the base record, and
 * cases that need other values spread it into a new object. That matters for the search, which
 * caches its texts by record: a changed `ann` would still be found by her old names.
 */
import {expect, it} from 'vitest';
import type {UserRecord} from './types';
import {displayUsername, filterProfilesMatchingTerm, getSuggestionsSplitByMultiple} from './users';

const ann = {
    id: 'ann',
    username: 'ann.van-dyk',
    first_name: 'Ann',
    last_name: 'van Dyk',
    nickname: '',
    email: 'a@example.org',
} as UserRecord;

// A nickname of spaces is a non-empty string, so it is chosen over the full name. Only then is it
// found to be invisible, which leads to the username and not to "Ann van Dyk".
it.each([
    ['nickname_full_name', {}, 'Ann van Dyk'],
    ['nickname_full_name', {nickname: 'Annie'}, 'Annie'],
    ['nickname_full_name', {nickname: '   '}, 'ann.van-dyk'],
    ['nickname_full_name', {nickname: '\u200b\u2800'}, 'ann.van-dyk'],
    ['full_name', {nickname: 'Annie', first_name: ''}, 'van Dyk'],
    ['full_name', {first_name: '', last_name: ''}, 'ann.van-dyk'],
    [undefined, {nickname: 'Annie'}, 'ann.van-dyk'],
])('with names shown as %s, %o is %s', (setting, fields, name) => {
    expect(displayUsername({...ann, ...fields}, setting)).toBe(name);
});

it('uses a fallback name for an unknown user', () => {
    expect([displayUsername(undefined), displayUsername(undefined, 'username', false)]).toEqual(['Someone', '']);
});

// Splitting at "-" and "_" gives the whole name again, which the set drops.
it('splits a name into searchable texts', () => {
    expect(getSuggestionsSplitByMultiple('a.b-c', ['.', '-', '_'])).toEqual(['a.b-c', '.b-c', 'b-c', '-c', 'c']);
});

it.each([
    ['', true],
    ['@ANN', true],
    ['dyk', true],
    ['ann van d', true],
    ['example', true],
    ['xample', false],
    ['@@ann', false],
])('finds a user by "%s": %s', (term, found) => {
    expect(filterProfilesMatchingTerm([null, ann], term)).toEqual(found ? [ann] : []);
});

it.each([
    ['JOS\u00c9', 'Jose\u0301'],
    ['muller', 'Müller'],
    ['كريم', 'کریم'],
    ['احمد', 'أَحمد'],
    ['כהן', 'כֹּהֵן'],
])('finds by "%s" the name "%s", which is written in another way', (term, nickname) => {
    expect(filterProfilesMatchingTerm([{...ann, nickname}], term)).toHaveLength(1);
});
