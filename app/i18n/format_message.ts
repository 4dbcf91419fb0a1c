import {memoize} from '@/utils/memoize';
import {joinList} from './join_list';

/** What stands in for a text's placeholders. */
export type TextValues = Record<string, string | readonly string[] | number | boolean | null | undefined>;

const pluralRules = memoize(locale => new Intl.PluralRules(locale));

/** What lies outside of braces and what lies within, by turns. A text whose braces don't match stays whole. */
function splitAtBraces(text: string): string[] {
    const parts: string[] = [];
    let depth = 0;
    let start = 0;
    for (const {0: brace, index} of text.matchAll(/[{}]/g)) {
        const isEdge = depth === (brace === '{' ? 0 : 1);
        depth += brace === '{' ? 1 : -1;
        if (isEdge) {
            parts.push(text.slice(start, index));
            start = index + 1;
        } else if (depth < 0) {
            return [text];
        }
    }
    return depth === 0 ? [...parts, text.slice(start)] : [text];
}

/** The text that "=0 {none} one {day} other {days}" has for the first of the names that it knows. */
function choose(choices: string, ...names: string[]): string {
    const parts = splitAtBraces(choices);
    for (const name of [...names, 'other']) {
        const place = parts.findIndex((part, index) => index % 2 === 0 && part.trim() === name);
        if (place >= 0) {
            return parts[place + 1] ?? '';
        }
    }
    return '';
}

const PLACEHOLDER = /^\s*([^\s,]+)\s*(?:,\s*(\w+)\s*)?(?:,(.*))?$/s;

/**
 * Fills values in for the placeholders of a text in ICU message syntax: `{name}`, `{name, number}`, and the choices
 * `plural` and `select`. An apostrophe is an ordinary character. The text comes in parts, as a value may be an element.
 */
export function formatMessage<T>(
    text: string,
    values: Record<string, T>,
    locale: string,
    count = '#',
): Array<string | T> {
    return splitAtBraces(text).flatMap((part, index): Array<string | T> => {
        if (index % 2 === 0) {
            return [part.replaceAll('#', count)];
        }
        const [, name = '', kind = '', choices = ''] = PLACEHOLDER.exec(part) ?? [];
        const value = values[name];
        if (value === undefined) {
            return [name in values ? '' : `{${part}}`];
        }
        if (kind === 'select') {
            return formatMessage(choose(choices, String(value)), values, locale, count);
        }
        if (!kind) {
            return [Array.isArray(value) ? joinList(value, locale) : value];
        }
        const number = Number(value).toLocaleString(locale);
        if (kind === 'number') {
            return [number];
        }
        const category = pluralRules(locale).select(Number(value));
        return formatMessage(choose(choices, `=${value}`, category), values, locale, number);
    });
}
