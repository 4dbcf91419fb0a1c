import {expect, it} from 'vitest';
import {
    AT_MENTION_REGEX,
    AT_MENTION_SEARCH_REGEX,
    CHANNEL_MENTION_REGEX,
    CHANNEL_MENTION_SEARCH_REGEX,
    completeDate,
    completeWord,
    EMOJI_REGEX,
    getMatchTerm,
} from './completion';

it.each([
    [AT_MENTION_REGEX, {'hi @Jo': 'jo', '@john smi': 'john smi', '@': '', 'a@b': null, 'hi @jo\n': null}],
    [AT_MENTION_REGEX, {'from: @jo': null, 'from:@jo': null, 'from: @jo @ma': 'ma', 'not from: @jo': 'jo'}],
    [CHANNEL_MENTION_REGEX, {'~': '', 'see ~Town Sq': 'town sq', '~~strike': null, 'a~~b': null, 'a~b': null}],
    [EMOJI_REGEX, {':': '', 'so :Smi': 'smi', '+:tad': 'tad', '-:x': 'x', 'a:b': null, ':smile:': null, ': a': null}],
    [
        AT_MENTION_SEARCH_REGEX,
        {'from:': '', 'FROM: Jo': 'jo', 'a from:@jo': 'jo', 'from:jo bob': null, 'xfrom:jo': null},
    ],
    [CHANNEL_MENTION_SEARCH_REGEX, {'in:Town': 'town', 'a channel: b': 'b', 'begin:x': null}],
])('%s finds the word being typed', (pattern, terms) => {
    const found = Object.keys(terms).map(text => [text, getMatchTerm(pattern, text)]);
    expect(Object.fromEntries(found)).toEqual(terms);
});

/** Splits a text at "|", the cursor. */
const atCursor = (text: string) => {
    const [before = '', after = ''] = text.split('|');
    return {before, after};
};
const toText = ({text, cursor}: {text: string; cursor: number}) => `${text.slice(0, cursor)}|${text.slice(cursor)}`;

it.each([
    ['hello @jo|', 'hello @john |'],
    ['hello @jo| world', 'hello @john | world'],
    ['$& @jo|n', '$& @john |n'],
])('completes %j to %j', (text, result) => {
    expect(toText(completeWord(AT_MENTION_REGEX, atCursor(text), '@john'))).toBe(result);
});

it('inserts names with replacement patterns such as "$&" unchanged', () => {
    expect(completeWord(AT_MENTION_REGEX, atCursor('@|'), '@$&$1').text).toBe('@$&$1 ');
});

it.each([
    ['on:|', 'on: 2026-05-04 |'],
    ['from:me ON:05|-0', 'from:me ON: 2026-05-04 |'],
    ['before: 20|26 in:town', 'before: 2026-05-04 |in:town'],
])('completes the date in %j', (text, result) => {
    expect(toText(completeDate(atCursor(text), '2026-05-04'))).toBe(result);
});
