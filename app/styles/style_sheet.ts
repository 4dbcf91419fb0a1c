import type {Theme} from '@/model/themes/types';
import './base.css';
import {rulesOf, type Style} from './css';

const sheet = typeof CSSStyleSheet === 'undefined' ? undefined : new CSSStyleSheet();
if (sheet) {
    document.adoptedStyleSheets.push(sheet);
}

/**
 * How many rules each place holds. A place is taken when a module loads, and a module loads after those it imports:
 * the classes that a widget is given therefore win over its own, whichever of the two is drawn first.
 */
const places: number[] = [];

const takePlace = () => places.push(0) - 1;

function addRules(place: number, rules: string[]) {
    let end = places.slice(0, place + 1).reduce((sum, count) => sum + count, 0);
    for (const rule of rules) {
        sheet?.insertRule(rule, end);
        end += 1;
    }
    places[place] = (places[place] ?? 0) + rules.length;
}

let sheets = 0;

/** Turns a record of styles into class names. Later styles win over earlier ones, as in a style sheet. */
export function createStyleSheet<K extends string>(
    styles: Record<K, Style>,
    place: number = takePlace(),
): Record<K, string> {
    sheets += 1;
    const classes = {} as Record<K, string>;
    for (const name of Object.keys(styles) as K[]) {
        classes[name] = `${name}-${sheets}`;
        addRules(place, rulesOf(`.${classes[name]}`, styles[name]));
    }
    return classes;
}

/** What depends on the theme alone is made once for each theme, not for each render. */
export function makeStyleFromTheme<S extends object>(getStyle: (theme: Theme) => S): (theme: Theme) => S {
    const made = new WeakMap<Theme, S>();
    return theme => {
        let style = made.get(theme);
        if (!style) {
            style = getStyle(theme);
            made.set(theme, style);
        }
        return style;
    };
}

export function makeStyleSheetFromTheme<K extends string>(getStyles: (theme: Theme) => Record<K, Style>) {
    const place = takePlace();
    return makeStyleFromTheme(theme => createStyleSheet(getStyles(theme), place));
}

/** Joins class names, without those that do not apply. */
export const concatStyles = (...names: Array<string | false | null | undefined>): string =>
    names.filter(Boolean).join(' ');
