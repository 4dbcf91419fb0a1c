/*
 * Checks the steps that change or read a message's tree after parsing. Most tests turn markdown
 * into a tree with the real parser, run one step and compare the result as a compact string from
 * `outline`, so a change in `parse` can fail them too. Tests of single text nodes build their
 * input by hand.
 */
import {expect, it} from 'vitest';
import type {MentionKey} from '@/model/users/types';
import {outline} from '../../../../test/support/outline';
import {addEditedIndicator} from './add_edited_indicator';
import {combineTextNodes} from './combine_text_nodes';
import {getFirstMention, highlightMentions, highlightTextNode} from './highlight_mentions';
import type {MarkdownNode} from './nodes';
import {parse} from './parse';
import {pullOutImages} from './pull_out_images';
import {toPlainText, toPreview, toSpokenText} from './to_plain_text';

/**
 * `http` is among the schemes registered from the start, so these calls add nothing to the parser
 * that all tests share.
 */
const parseText = (text: string) => parse(text, {autolinkedUrlSchemes: ['http'], minimumHashtagLength: 3});

/**
 * `parse` already merges neighbouring texts, so unmerged ones have to be built by hand.
 */
const texts = (...literals: string[]) => literals.map((literal): MarkdownNode => ({type: 'text', literal}));

it('merges the texts between other nodes', () => {
    const inner: MarkdownNode = {type: 'emph', children: texts('c', 'd')};
    const tree: MarkdownNode = {type: 'paragraph', children: [...texts('a', 'b'), inner, ...texts('e')]};
    expect(combineTextNodes(tree).children).toEqual([...texts('ab'), {...inner, children: texts('cd')}, ...texts('e')]);
});

// A "+" marks a part that continues after an image. In the first case, "d" loses its leading space
// because its paragraph continues. In the second, the line break between the images is dropped,
// which leaves an empty part that isn't output. Item 3 stays although it is empty, to keep its
// number.
it.each([
    ['a ![b](c) d', 'paragraph(a ) image(c b) paragraph+(d)'],
    ['![b](c)\n![d](e)\nf', 'image(c b) image(e d) paragraph+(f)'],
    ['a\n\n![b](c)\n\nd', 'paragraph(a) image(c b) paragraph(d)'],
    ['*a [b ![c](d) e](/f)* g', 'paragraph(emph(a link(/f b ))) image(d /f c) paragraph+(emph+(link+(/f e)) g)'],
    [
        '> 3. ![a](b) c\n> 4. d',
        'blockQuote(list(3 item(3))) image(b a) blockQuote+(list+(3 item+(3 paragraph+(c))item(4 paragraph(d))))',
    ],
    ['> ![a](b) c ![d](e) f', 'image(b a) blockQuote(paragraph+(c )) image(e d) blockQuote+(paragraph+(f))'],
    ['| a |\n|---|\n| ![b](c) |', 'table(tableRow(tableCell(a))tableRow(tableCell(image(c b))))'],
])('pulls the images out of "%s"', (text, expected) => {
    expect(pullOutImages(parseText(text)).children.map(outline).join(' ')).toBe(expected);
});

// Angle brackets enclose what is highlighted. "to be" wins over "be", although that key comes
// first, and blank keys match nothing.
it.each<[string, MentionKey[], string]>([
    ['Sam, SAM and samuel', [{key: 'sam'}], '<Sam>, <SAM> and samuel'],
    ['Sam, SAM', [{key: 'Sam', caseSensitive: true}], '<Sam>, SAM'],
    ['sam__ _sam', [{key: 'sam'}], '<sam>__ _sam'],
    ['C++ straße', [{key: 'STRASSE'}, {key: 'c'}, {key: ' '}], '<C>++ straße'],
    ['to be seen', [{key: 'be'}, {key: 'to be'}, {key: 'to'}], '<to be> seen'],
    ['José, Joséphine, Élan-Émile', [{key: 'José'}, {key: 'élan-émile'}], '<José>, Joséphine, <Élan-Émile>'],
    ['Иван, Иванов, samさん', [{key: 'иван'}, {key: 'sam'}], '<Иван>, Иванов, <sam>さん'],
    ['İstanbul, ISPARTA', [{key: 'istanbul'}, {key: 'Isparta'}], '<İstanbul>, <ISPARTA>'],
    ['我喜欢中文课', [{key: '中文'}], '我喜欢<中文>课'],
    ['`sam` [sam](/b)', [{key: 'sam'}], 'code(sam) link(/b <sam>)'],
    ['@sam.x @sam_x @Sam @joe', [{key: '@sam'}, {key: ''}], '@<sam.x> @sam_x @<Sam> @joe'],
])('highlights mentions of the current user in "%s"', (text, keys, expected) => {
    const [paragraph] = highlightMentions(parseText(text), keys).children.map(outline);
    // Shortens the outline to the notation of the table. The lazy groups stop at the first ")", so
    // a highlighted text in a case can't contain one.
    const marked = paragraph
        ?.replace(/atMention\+\((.*?)\)/g, '@<$1>')
        .replace(/atMention\((.*?)\)/g, '@$1')
        .replace(/mentionHighlight\((.*?)\)/g, '<$1>');
    expect(marked).toBe(`paragraph(${expected})`);
});

it('finds the first mention in a text', () => {
    const keys = [{key: 'to'}, {key: 'Sam', caseSensitive: true}, {key: 'sam'}];
    // The position counts before the order of the keys: "to" is the first key, but stands at 11,
    // after "Sam" at 3.
    expect(getFirstMention('Hi Sam, go to town', keys)).toEqual({index: 3, mention: keys[1]});
    expect(getFirstMention('Hi SAM', keys)).toEqual({index: 3, mention: keys[2]});
    expect(getFirstMention('tomorrow', keys)).toEqual({index: -1});
});

it('marks a part of a text', () => {
    const mark = (start: number, end: number) =>
        highlightTextNode({type: 'text', literal: 'Hi Sam'}, start, end, 'strong').map(outline).join('|');
    // The end is exclusive, so 1 to 4 marks "i S". No empty text is left at either side.
    expect([mark(0, 2), mark(3, 6), mark(1, 4)]).toEqual(['strong(Hi)| Sam', 'Hi |strong(Sam)', 'H|strong(i S)|am']);
});

it.each([
    ['a *b*', 'paragraph(a emph(b)editedIndicator())'],
    ['# a', 'heading(1 aeditedIndicator())'],
    ['- a', 'list(1 item(1 paragraph(a))) paragraph(editedIndicator())'],
    ['', 'paragraph(editedIndicator())'],
])('marks "%s" as edited', (text, expected) => {
    expect(addEditedIndicator(parseText(text)).children.map(outline).join(' ')).toBe(expected);
});

it('converts a message to plain text', () => {
    const text = '# News\n**Hi** [@sam](/b),\n~town has `a` #tag :tada:\n\n- b\n\n3. f\n\n> c\n\n![d](e)\n\nBye.';
    // Two spaces precede "Bye." because the emoji gives no text after "#tag ", and the document
    // then joins its blocks with another space.
    expect(toPlainText(parseText(text))).toBe('News Hi @sam, ~town has a #tag  Bye.');
    expect(toSpokenText(parseText(text))).toBe('News Hi @sam, ~town has a #tag tada b 3. f c d Bye.');
    // A message with only a list has an empty plain text, so the preview falls back to the spoken
    // one.
    expect(toPreview(parseText('1. a\n2. b'))).toBe('1. a, 2. b');
});
