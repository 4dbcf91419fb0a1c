/*
 * Checks both halves of autocompletion: finding the term before the cursor, and putting the chosen
 * word in its place. Tables of texts drive most cases. Where the cursor matters, "|" marks it in
 * both input and result, so one string shows the text and the position.
 */
import {expect, it} from 'vitest';
import {
    AT_MENTION_REGEX,
    completeDate,
    completeWord,
    EMOJI_REGEX,
    getMatchTerm,
    getMatchTermForAtMention,
    getMatchTermForChannelMention,
    makeGetMatchTermForDateMention,
} from './completion';

type GetTerm = (text: string) => string | null;

// The keys are texts up to the cursor. An empty string means that only the trigger was typed,
// while null means that there is none. A term must reach the end of the text, so "from:jo bob"
// gives null. Dates keep their case, unlike the other terms.
it.each<[kind: string, getTerm: GetTerm, terms: Record<string, string | null>]>([
    [
        'user',
        getMatchTermForAtMention,
        {'hi @Jo': 'jo', '@john smi': 'john smi', '@': '', 'a@b': null, 'hi @jo\n': null},
    ],
    [
        'user, but not after "from:"',
        getMatchTermForAtMention,
        {'from: @jo': null, 'from:@jo': null, 'from: @jo @ma': 'ma', 'not from: @jo': 'jo'},
    ],
    [
        'channel',
        getMatchTermForChannelMention,
        {'~': '', 'see ~Town Sq': 'town sq', '~~strike': null, 'a~~b': null, 'a~b': null},
    ],
    [
        'emoji',
        text => getMatchTerm(EMOJI_REGEX, text),
        {':': '', 'so :Smi': 'smi', '+:tad': 'tad', '-:x': 'x', 'a:b': null, ':smile:': null, ': a': null},
    ],
    [
        'author in a search',
        text => getMatchTermForAtMention(text, true),
        {'from:': '', 'FROM: Jo': 'jo', 'a from:@jo': 'jo', 'from:jo bob': null, 'xfrom:jo': null},
    ],
    [
        'channel in a search',
        text => getMatchTermForChannelMention(text, true),
        {'in:Town': 'town', 'a channel: b': 'b', 'begin:x': null},
    ],
    [
        'date in a search',
        makeGetMatchTermForDateMention(),
        {'on:': '', 'ON:May': 'May', 'on:05 a': null, 'son:05': null},
    ],
])('finds the word being typed: %s', (_kind, getTerm, terms) => {
    const found = Object.keys(terms).map(text => [text, getTerm(text)]);
    expect(Object.fromEntries(found)).toEqual(terms);
});

/** Splits a text at "|", the cursor. */
const atCursor = (text: string) => {
    const [before = '', after = ''] = text.split('|');
    return {before, after};
};
const toText = ({text, cursor}: {text: string; cursor: number}) => `${text.slice(0, cursor)}|${text.slice(cursor)}`;

// Only text before the cursor is replaced. The added space stays even if another follows, as
// before " world".
it.each([
    ['hello @jo|', 'hello @john |'],
    ['hello @jo| world', 'hello @john | world'],
    ['$& @jo|n', '$& @john |n'],
])('completes %j to %j', (text, result) => {
    expect(toText(completeWord(AT_MENTION_REGEX, atCursor(text), '@john'))).toBe(result);
});

it('inserts names with replacement patterns such as "$&" unchanged', () => {
    // As a plain replacement string, "@$&$1 " would insert the match "@" and the empty term,
    // giving "@@ ".
    expect(completeWord(AT_MENTION_REGEX, atCursor('@|'), '@$&$1').text).toBe('@$&$1 ');
});

// The rest of the date after the cursor goes too, with one space. In "before: 20|26 in:town", "26
// " is dropped, and the cursor ends up before "in:town".
it.each([
    ['on:|', 'on: 2026-05-04 |'],
    ['from:me ON:05|-0', 'from:me ON: 2026-05-04 |'],
    ['before: 20|26 in:town', 'before: 2026-05-04 |in:town'],
])('completes the date in %j', (text, result) => {
    expect(toText(completeDate(atCursor(text), '2026-05-04'))).toBe(result);
});
