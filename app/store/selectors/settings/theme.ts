import {getPreferenceKey, Preferences} from '@/model/settings/preferences';
import {THEMES, type ThemeKey} from '@/model/themes/themes';
import type {Theme} from '@/model/themes/types';
import {getConfig} from '@/store/selectors/config';
import {createSelector, createShallowSelector} from '@/store/selectors/create_selector';
import {getCurrentTeamId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import {blendColors} from '@/utils/colors';
import {parseJson} from '@/utils/json';
import {getMyPreferences} from './preferences';

/** A saved theme. Old ones may lack colours, and misspell `mentionBg`. */
type StoredTheme = Partial<Theme> & {mentionBj?: string};

const builtInThemes = new Map<string, Theme>([
    ...Object.values(THEMES).map((theme): [string, Theme] => [theme.type, theme]),
    ['Halvane', THEMES.denim],
    ['Organization', THEMES.sapphire],
    ['Halvane Dark', THEMES.indigo],
    ['Windows Dark', THEMES.onyx],
]);

const themeKeys = Object.keys(THEMES.denim) as Array<keyof Theme>;

/** Matches hex and rgb colours, and names such as that of `codeTheme`. */
const COLOR = /^(?:#[\da-f]+|rgba?\([\d\s.,%]+\)|[\w -]+)$/i;

/** Removes values that are no colours, such as "url(…)", which the page would load. */
const onlyColors = (theme: StoredTheme): StoredTheme =>
    Object.fromEntries(Object.entries(theme).filter(([, value]) => typeof value === 'string' && COLOR.test(value)));

/** Fills in missing and invalid colours. A theme of a built-in type is replaced by the built-in theme. */
export function setThemeDefaults(given: StoredTheme): Theme {
    const builtIn = builtInThemes.get(given.type ?? '');
    if (builtIn) {
        return builtIn;
    }
    const stored = onlyColors(given);
    const theme = {...stored} as Theme;
    for (const key of themeKeys) {
        const value = stored[key];
        if (typeof value === 'string') {
            theme[key] = value.toLowerCase();
        } else if (key !== 'type') {
            theme[key] = THEMES.denim[key];
        }
    }
    if (!stored.mentionBg && stored.mentionBj) {
        theme.mentionBg = stored.mentionBj;
    }
    if (!stored.sidebarTeamBarBg && stored.sidebarHeaderBg) {
        theme.sidebarTeamBarBg = blendColors(stored.sidebarHeaderBg, '#000000', 0.2, true);
    }
    return theme;
}

/** The preference with the current team's theme, or else with that of all teams. */
const getThemePreference = (state: GlobalState) => {
    const preferences = getMyPreferences(state);
    return (
        preferences[getPreferenceKey(Preferences.CATEGORY_THEME, getCurrentTeamId(state))] ??
        preferences[getPreferenceKey(Preferences.CATEGORY_THEME, '')]
    );
};

const getDefaultTheme = (state: GlobalState): Theme => {
    const name = getConfig(state).DefaultTheme ?? '';
    return Object.hasOwn(THEMES, name) ? THEMES[name as ThemeKey] : THEMES.denim;
};

/** The user's theme for the current team, or for all teams, or the server's default. */
export const getTheme = createShallowSelector([getThemePreference, getDefaultTheme], (preference, defaultTheme) => {
    const stored = preference && parseJson<StoredTheme>(preference.value);
    return setThemeDefaults(stored && typeof stored === 'object' ? stored : defaultTheme);
});

export const isThemeSwitchingEnabled = (state: GlobalState): boolean =>
    getConfig(state).EnableThemeSelection === 'true';

export interface ListedTheme extends Theme {
    key: string;
}

/** The built-in themes that the server allows, or all if it doesn't restrict them. */
export const getAllowedThemes = createSelector(
    [(state: GlobalState) => getConfig(state).AllowedThemes ?? ''],
    (setting): ListedTheme[] => {
        const allowed = setting.split(',').filter(Boolean);
        return Object.entries(THEMES)
            .filter(([key]) => !allowed.length || allowed.includes(key))
            .map(([key, theme]) => ({...theme, key}));
    },
);

/** The current theme if the user made it, and the server allows that. Other apps can edit such themes. */
export const getCustomTheme = createSelector(
    [getTheme, (state: GlobalState) => getConfig(state).AllowCustomThemes === 'true'],
    (theme, isAllowed): ListedTheme | undefined =>
        isAllowed && theme.type === 'custom' ? {...theme, key: 'custom'} : undefined,
);
