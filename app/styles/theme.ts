import type {CSSProperties} from 'react';
import type {Theme} from '@/model/themes/types';
import {isLight} from '@/utils/colors';
import './tokens.css';
import './base.css';
import './kit.css';

const kebab = (name: string) => name.replace(/[A-Z]/g, letter => `-${letter.toLowerCase()}`);

/** One of the theme's colours by its name in the theme's record, for a style; else the colour that the word names. */
export const themeColor = (name: string) => `var(--${kebab(name)}, ${name})`;

/** Names of themes and of their code colours, beside which all is a colour. */
const NOT_COLORS = new Set(['type', 'codeTheme']);

/**
 * A theme as custom properties: `centerChannelColor` is `--center-channel-color`. For a part of the page in a theme of
 * its own, with the class "themed".
 */
export const themeStyle = (theme: Theme): CSSProperties => ({
    colorScheme: isLight(theme.centerChannelBg) ? 'light' : 'dark',
    ...Object.fromEntries(
        Object.entries(theme)
            .filter(([key]) => !NOT_COLORS.has(key))
            .map(([key, color]) => [`--${kebab(key)}`, color]),
    ),
});

/** Puts the whole page in a theme: one change on one element, and no component asks for it. */
export function showTheme(theme: Theme): void {
    for (const [name, value] of Object.entries(themeStyle(theme))) {
        document.documentElement.style.setProperty(kebab(name), value);
    }
}
