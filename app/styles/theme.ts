import type {CSSProperties} from 'react';
import {lruMemoize} from 'reselect';
import type {Theme} from '@/model/themes/types';
import {isLight} from '@/utils/colors';
import './tokens.css';
import './base.css';
import './kit.css';
import './forced_colors.css';

const kebab = (name: string) => name.replace(/[A-Z]/g, letter => `-${letter.toLowerCase()}`);

/** Returns the CSS value of a theme colour such as "linkColor". Other names are used as CSS colours. */
export const themeColor = (name: string) => `var(--${kebab(name)}, ${name})`;

/** Theme fields that are not colours. */
const NOT_COLORS = new Set(['type', 'codeTheme']);

/** Whether the browser's own controls, such as scroll bars and form fields, have to be light or dark for a theme. */
export const getKeyboardAppearanceFromTheme = ({centerChannelBg}: Theme): 'light' | 'dark' =>
    isLight(centerChannelBg) ? 'light' : 'dark';

/**
 * Returns a theme's colours as CSS custom properties: `centerChannelColor` becomes `--center-channel-color`. Use it
 * with the class "themed" for an element with a theme of its own.
 */
export const themeStyle = (theme: Theme): CSSProperties => ({
    colorScheme: getKeyboardAppearanceFromTheme(theme),
    ...Object.fromEntries(
        Object.entries(theme)
            .filter(([key]) => !NOT_COLORS.has(key))
            .map(([key, color]) => [`--${kebab(key)}`, color]),
    ),
});

/** Applies a theme to the whole page. */
export function showTheme(theme: Theme): void {
    for (const [name, value] of Object.entries(themeStyle(theme))) {
        document.documentElement.style.setProperty(kebab(name), value);
    }
}

/**
 * Returns a function that computes styles from a theme, for those that CSS can't derive from its custom properties. The
 * result for the last theme is cached.
 */
export const makeStyleFromTheme = <Style>(getStyle: (theme: Theme) => Style): ((theme: Theme) => Style) =>
    lruMemoize(getStyle);

/** An alias of `makeStyleFromTheme` for records of inline styles. */
export const makeStyleSheetFromTheme = makeStyleFromTheme;
