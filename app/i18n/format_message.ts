import {memoize} from '@/utils/memoize';
import {isolate} from '@/utils/right_to_left';
import {joinList} from './join_list';

/** Placeholder name to value. */
export type TextValues = Record<string, string | readonly string[] | number | boolean | null | undefined>;

const pluralRules = memoize(locale => new Intl.PluralRules(locale));

/**
 * Splits a text at its outer braces: "a {b} c" gives "a ", "b" and " c". Returns the whole text if a brace is
 * unmatched.
 */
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

/**
 * Returns the branch for the first name that has one, or the "other" branch: "one {day} other {days}" with "one" gives
 * "day".
 */
function chooseBranch(choices: string, ...names: string[]): string {
    const parts = splitAtBraces(choices);
    for (const name of [...names, 'other']) {
        const place = parts.findIndex((part, index) => index % 2 === 0 && part.trim() === name);
        if (place >= 0) {
            return parts[place + 1] ?? '';
        }
    }
    return '';
}

const isolateText = <T>(value: T): string | T => (typeof value === 'string' ? isolate(value) : value);

const PLACEHOLDER = /^\s*([^\s,]+)\s*(?:,\s*(\w+)\s*)?(?:,(.*))?$/s;

/**
 * Replaces the placeholders of a text in ICU message syntax: `{name}`, `{name, number}`, `plural` and `select`. A
 * placeholder that `values` lacks stays as it is, and a value that is a list becomes "a, b, c". Returns a list of
 * parts, because a value can be an element. `count` replaces "#", for the branches of a plural.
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
            return formatMessage(chooseBranch(choices, String(value)), values, locale, count);
        }
        if (!kind) {
            return [Array.isArray(value) ? joinList(value.map(isolate), locale) : isolateText(value)];
        }
        const number = Number(value).toLocaleString(locale);
        if (kind === 'number') {
            return [number];
        }
        const category = pluralRules(locale).select(Number(value));
        return formatMessage(chooseBranch(choices, `=${value}`, category), values, locale, number);
    });
}
