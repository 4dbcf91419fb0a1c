/*
 * Checks the trees that `parse` builds by comparing them as short strings. `outline` writes a node
 * and its children as one line, and `read` joins the blocks of a text with spaces. The first table
 * holds single paragraphs, the second one other blocks, and the last test uses schemes of its own.
 */
import {expect, it} from 'vitest';
import {parse} from './parse';
import type {MarkdownNode} from './tree';

/** A tree as one line: what a node holds stands in brackets after its kind, texts stand for themselves. */
function outline(node: MarkdownNode): string {
    const {type, ...rest} = node;
    if (type === 'text') {
        return node.literal;
    }
    // Arrays and `true` are left out, so `first: true` and `ordered: true` don't show, but `false`
    // does: a bullet list begins with "list(false 1", an ordered one from 98 with "list(98".
    const own = Object.values(rest).filter(value => typeof value !== 'object' && value !== true);
    const children = node.children?.map(outline) ?? [];
    // Empty parts are dropped, so a break without fields becomes "softBreak()" with no stray
    // spaces.
    return `${type}(${[...own, children.join('')].filter(part => part !== '').join(' ')})`;
}

const read = (text: string) =>
    parse(text, {autolinkedUrlSchemes: ['http', 'https', 'mailto', 'tel', 'steam'], minimumHashtagLength: 3})
        .children.map(outline)
        .join(' ');

it.each([
    ['Hi @sam. and _@joe_', 'Hi atMention(sam.) and emph(atMention(joe))'],
    ['@all_the_best, a@b, \\@sam `@sam`', 'atMention(all_the_best), a@b, @sam code(@sam)'],
    [`@sam${'-'.repeat(98)}`, `atMention(sam${'-'.repeat(97)})-`],
    ['~town-square. ~/home ~~see ~a~~', 'channelLink(town-square). ~/home del(see channelLink(a))'],
    ['#news, C#sharp #1 #ab (#grün.)', 'hashtag(news), C#sharp #1 #ab (hashtag(grün).)'],
    [':+1::stuck_out_tongue: 10:30', 'emoji(+1 :+1:)emoji(stuck_out_tongue :stuck_out_tongue:) 10:30'],
    ['[@sam :tada:](/a/pl/b)', 'link(/a/pl/b @sam emoji(tada :tada:))'],
    ['https://a.org/@sam/_x_#news.', 'link(https://a.org/@sam/_x_#news https://a.org/@sam/_x_#news).'],
    ['www.a.org:80/b, readme.md', 'link(http://www.a.org:80/b www.a.org:80/b), readme.md'],
    ['tel:+49-30-1 ada@a.org', 'link(tel:+49-30-1 tel:+49-30-1) link(mailto:ada@a.org ada@a.org)'],
    ['steam://run/1 ftp://a.org HTTP://a.org', 'link(steam://run/1 steam://run/1) ftp://a.org HTTP://a.org'],
    ['**[<ftp://a.org>](/b) c** d', 'strong(link(/b ftp://a.org) c) d'],
    ['[a](javascript:b) ![c](d.png)', '[a](javascript:b) image(d.png c)'],
    ['a <b>*c*</b>\nd', 'a <b>emph(c)</b>softBreak()d'],
    ['| a | b |\n|---|---|', '| a | b |softBreak()|---|---|'],
])('reads the text "%s"', (text, expected) => {
    // The input must give exactly one paragraph. That is also how the row with the table proves
    // that its lines stay text.
    expect(read(text)).toBe(`paragraph(${expected})`);
});

// Items count up from the start of their own list: 98 and 99 in the outer one, 1 in the nested
// one.
it.each([
    ['#news\n# News', 'paragraph(hashtag(news)) heading(1 News)'],
    ['98. a\n99. b\n    - c', 'list(98 item(98 paragraph(a))item(99 paragraph(b)list(false 1 item(1 paragraph(c)))))'],
    ['```JS title\n@sam\n\n```\n> a', 'codeBlock(@sam\n\n JS) blockQuote(paragraph(a))'],
    ['<div>\n*a*\n</div>', 'htmlBlock(<div>\n*a*\n</div>)'],
])('reads the blocks "%s"', (text, expected) => {
    expect(read(text)).toBe(expected);
});

it('reads links on a server that lists a usual scheme in capitals', () => {
    const {children} = parse('http://a.org', {autolinkedUrlSchemes: ['http', 'HTTP'], minimumHashtagLength: 3});
    expect(children.map(outline)).toEqual(['paragraph(link(http://a.org http://a.org))']);
});
