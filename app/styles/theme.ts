import type {CSSProperties} from 'react';
import {lruMemoize} from 'reselect';
import type {Theme} from '@/model/themes/types';
import {isLight} from '@/utils/colors';
import './tokens.css';
import './base.css';
import './kit.css';

const kebab = (name: string) => name.replace(/[A-Z]/g, letter => `-${letter.toLowerCase()}`);

/** The CSS value of a theme colour such as "linkColor". Another name is taken for a CSS colour. */
export const themeColor = (name: string) => `var(--${kebab(name)}, ${name})`;

/** The fields of a theme that hold no colour. */
const NOT_COLORS = new Set(['type', 'codeTheme']);

/** The look of the system's keyboard, scroll bars and form fields that suits a theme. */
export const getKeyboardAppearanceFromTheme = ({centerChannelBg}: Theme): 'light' | 'dark' =>
    isLight(centerChannelBg) ? 'light' : 'dark';

/**
 * A theme as custom properties: `centerChannelColor` is `--center-channel-color`. For a part of the page with a theme of
 * its own, which also needs the class "themed".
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

/** For styles that CSS can't derive from the theme's custom properties. They are computed once per theme. */
export const makeStyleFromTheme = <Style>(getStyle: (theme: Theme) => Style): ((theme: Theme) => Style) =>
    lruMemoize(getStyle);

/** A sheet is a record of inline styles, which need no registration. */
export const makeStyleSheetFromTheme = makeStyleFromTheme;
