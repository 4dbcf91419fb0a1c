/*
 * Checks which theme wins among the team's, the one for all teams and the server's default, and
 * how a stored theme is completed. The first cases go through `getTheme` with a hand-built state,
 * the later ones call `setThemeDefaults` directly. Built-in themes are compared by identity, since
 * they are returned as they are, not copied.
 */
import {describe, expect, it} from 'vitest';
import {THEMES} from '@/model/themes/themes';
import type {GlobalState} from '@/store/state';
import {getTheme, setThemeDefaults} from './theme';

const state = (themes: Record<string, string> = {}, currentTeamId = '', DefaultTheme?: string) =>
    ({
        entities: {
            general: {config: {DefaultTheme}},
            teams: {currentTeamId},
            preferences: {
                myPreferences: Object.fromEntries(
                    Object.entries(themes).map(([name, value]) => [`theme--${name}`, {name, value}]),
                ),
            },
        },
    }) as unknown as GlobalState;

/**
 * The saved link colour of "t" has no effect, because a built-in type replaces the whole theme.
 */
const saved = {'': '{"type":"Windows Dark"}', t: '{"type":"Sapphire","linkColor":"#000"}', bad: '{'};

// The broken preference of the team "bad" still hides the one for all teams, so the result is the
// server's quartz, not onyx.
it.each([
    ['the default theme without a preference', state(), THEMES.denim],
    ["the server's default", state({}, '', 'onyx'), THEMES.onyx],
    ['the default theme for an unknown name', state({}, '', 'constructor'), THEMES.denim],
    ["the current team's", state(saved, 't'), THEMES.sapphire],
    ['the theme for all teams', state(saved, 'other'), THEMES.onyx],
    ['the default theme for an invalid preference', state(saved, 'bad', 'quartz'), THEMES.quartz],
])('returns %s', (_, from, theme) => {
    expect(getTheme(from)).toBe(theme);
});

// The two states share no objects, so only a comparison of the preference's contents can give the
// same theme.
it('returns the same object when the same preference arrives again', () => {
    const custom = {'': '{"type":"custom","linkColor":"#FFF"}'};
    expect(getTheme(state(custom))).toBe(getTheme(state(custom)));
});

describe('a stored theme', () => {
    it('gets missing colours, and a team bar that matches the header', () => {
        const {type: _, ...colors} = THEMES.denim;
        // The bar is the header blended with 20% black: 25, 42, 77 become 20, 33, 61, with
        // fractions dropped.
        expect(setThemeDefaults({sidebarHeaderBg: '#192A4D'})).toEqual({
            ...colors,
            sidebarHeaderBg: '#192a4d',
            sidebarTeamBarBg: '#14213d',
        });
    });

    it('accepts only colours', () => {
        const theme = setThemeDefaults({type: 'custom', linkColor: 'url(//a.example)', buttonBg: 'rgba(0, 0, 0, .5)'});
        expect(theme).toMatchObject({linkColor: THEMES.denim.linkColor, buttonBg: 'rgba(0, 0, 0, .5)'});
    });

    it('may have a misspelt `mentionBg`', () => {
        // Stays in upper case, as this value is copied after the others are put in lower case.
        expect(setThemeDefaults({type: 'custom', mentionBj: '#ABC'}).mentionBg).toBe('#ABC');
    });
});
