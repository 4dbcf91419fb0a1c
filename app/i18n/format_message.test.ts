/*
 * Runs message texts through `formatMessage` and joins the returned parts into one string for the
 * comparison. Rows without a fourth entry use English.
 */
import {expect, test} from 'vitest';
import {formatMessage} from './format_message';

/**
 * The plain `{count}` is inserted without digit grouping, so 1000 stays "1000". For 0, "=0" is
 * tried before the plural category, which would be "other" in English.
 */
const replies = '{count} {count, plural, =0 {none} one {reply} other {replies}}';
/**
 * Czech has the category "few" for 3, so that row needs "cs". The chosen branch is formatted again
 * with the same values, which fills `{who}` inside it.
 */
const nested = '{who} has {n, plural, one {# file} few {# soubory} other {{n, number} files of {who}}}';

test.each<[string, Record<string, unknown>, string, string?]>([
    ["It's {name}'s", {name: 'Ada'}, "It's Ada's"],
    ['{ name } and {missing}', {name: undefined}, ' and {missing}'],
    [replies, {count: 0}, '0 none'],
    [replies, {count: 1}, '1 reply'],
    [replies, {count: 1000}, '1000 replies'],
    [nested, {who: 'Ada', n: 1}, 'Ada has 1 file'],
    [nested, {who: 'Ada', n: 3}, 'Ada has 3 soubory', 'cs'],
    [nested, {who: 'Ada', n: 1234}, 'Ada has 1.234 files of Ada', 'de'],
    ['{isFirst, select, true {new} other {more new}} #1', {isFirst: true}, 'new #1'],
    ['{names} left', {names: ['Ada', 'Ben']}, 'Ada, Ben left'],
    ['{names}', {names: ['Ada', 'Ben']}, 'Ada、Ben', 'ja'],
    ['{names} left {place}', {names: ['Ada', 'נועה'], place: 'أ'}, 'Ada, \u2068נועה\u2069 left \u2068أ\u2069'],
    ['left open {name', {name: 'Ada'}, 'left open {name'],
    ['closed } twice', {}, 'closed } twice'],
])('formats "%s" with %o as "%s"', (text, values, expected, locale = 'en') => {
    expect(formatMessage(text, values, locale).join('')).toBe(expected);
});
