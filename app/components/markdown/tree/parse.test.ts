/*
 * Checks the parser by comparing its trees, written as one-line outlines, with expected strings.
 * The first table has texts that form a single paragraph, the second has blocks, and the last
 * tests cover a repeated URL scheme and oversized messages. In an outline, a node is its type
 * followed by brackets with its field values and then its children, while texts stand for
 * themselves: `link(/b a)` is a link to "/b" with the text "a".
 */
import {expect, it} from 'vitest';
import {outline} from '../../../../test/support/outline';
import type {MarkdownNode} from './nodes';
import {parse} from './parse';

/**
 * The expected strings depend on these options. "steam" is listed and "ftp" isn't, so only the
 * former becomes a link, and "#ab" stays text because its name has two characters instead of
 * three. Blocks are joined with a space.
 */
const parseToOutline = (text: string) =>
    parse(text, {autolinkedUrlSchemes: ['http', 'https', 'mailto', 'tel', 'steam'], minimumHashtagLength: 3})
        .children.map(outline)
        .join(' ');

it.each([
    ['Hi @sam. and _@joe_', 'Hi atMention(sam.) and emph(atMention(joe))'],
    ['@all_the_best, a@b, \\@sam `@sam`', 'atMention(all_the_best), a@b, @sam code(@sam)'],
    [`@sam${'-'.repeat(98)}`, `atMention(sam${'-'.repeat(97)})-`],
    ['~town-square. ~/home ~~see ~a~~', 'channelLink(town-square). ~/home del(see channelLink(a))'],
    ['谢谢@sam看~home。', '谢谢atMention(sam)看channelLink(home)。'],
    ['**注意：**请大家', 'strong(注意：)请大家'],
    ['**重要(必読)**です。**「Q&A」**', 'strong(重要(必読))です。strong(「Q&A」)'],
    ['~~(구)~~는 *"신"*입니다 ** 2**', 'del((구))는 emph("신")입니다 ** 2**'],
    ['第2*重要*です。*12:30*に', '第2emph(重要)です。emph(12:30)に'],
    ['**Note:**this **(a)**b', '**Note:**this **(a)**b'],
    ['12*4,50 + 3*8 = A1*B2+C3*D4 = n*2 + m*3', '12*4,50 + 3*8 = A1*B2+C3*D4 = n*2 + m*3'],
    ['5000円*2名、3000円*1名', '5000円*2名、3000円*1名'],
    ['(^_^) (^_^;) >_< >_< (*^^*) (*´▽｀*) -__- -__-', '(^_^) (^_^;) >_< >_< (*^^*) (*´▽｀*) -__- -__-'],
    ['¯\\_(ツ)_/¯ ¯\\\\\\_(ツ)\\_/¯', '¯\\_(ツ)_/¯ ¯\\_(ツ)_/¯'],
    ['*2026* 2*(*a*) **3**4 u**n**d', 'emph(2026) 2*(emph(a)) strong(3)4 ustrong(n)d'],
    ['*Liebe* Schüler*innen und *Kolleg*innen*', 'emph(Liebe) Schüler*innen und emph(Kolleg*innen)'],
    ['ผม*ไม่*ไป', 'ผมemph(ไม่)ไป'],
    ['#news, C#sharp #1 #ab (#grün.)', 'hashtag(news), C#sharp #1 #ab (hashtag(grün).)'],
    ['#ประชุมวันนี้ #हिन्दी.', 'hashtag(ประชุมวันนี้) hashtag(हिन्दी).'],
    [':+1::stuck_out_tongue: 10:30', 'emoji(+1 :+1:)emoji(stuck_out_tongue :stuck_out_tongue:) 10:30'],
    ['index.js:100:12 at a.js:10: 00:ab:de:12 root:x:0:0', 'index.js:100:12 at a.js:10: 00:ab:de:12 root:x:0:0'],
    [':_yes: or :no_: :__a__:', 'emoji(_yes :_yes:) or emoji(no_ :no_:) emoji(__a__ :__a__:)'],
    ['Thanks:tada::100:!', 'Thanksemoji(tada :tada:)emoji(100 :100:)!'],
    ['[@sam :tada:](/a/pl/b)', 'link(/a/pl/b @sam emoji(tada :tada:))'],
    ['https://a.org/@sam/_x_#news.', 'link(https://a.org/@sam/_x_#news https://a.org/@sam/_x_#news).'],
    ['https://a.org/:x:/b :x:', 'link(https://a.org/:x:/b https://a.org/:x:/b) emoji(x :x:)'],
    [
        '(http://a.org/b.) **http://a.org/c!**',
        '(link(http://a.org/b http://a.org/b).) strong(link(http://a.org/c http://a.org/c)!)',
    ],
    [
        '~~http://a.org/b~~ {"a":"http://a.org/c","d":"e"}',
        'del(link(http://a.org/b http://a.org/b)) {"a":"link(http://a.org/c http://a.org/c)","d":"e"}',
    ],
    [
        'www.a.org/b: http://a.org/__b__: c',
        'link(http://www.a.org/b www.a.org/b): link(http://a.org/__b__ http://a.org/__b__): c',
    ],
    ['\u2068http://a.org/b\u2069', '\u2068link(http://a.org/b http://a.org/b)\u2069'],
    ['www.a.org:80/b, readme.md', 'link(http://www.a.org:80/b www.a.org:80/b), readme.md'],
    ['tel:+49-30-1 ada@a.org', 'link(tel:+49-30-1 tel:+49-30-1) link(mailto:ada@a.org ada@a.org)'],
    [
        'http://a.jpを http://b堂.jp www.a.jp:80で ada@a.jpへ',
        'link(http://a.jp http://a.jp)を link(http://xn--b-fu0b.jp http://b堂.jp) ' +
            'link(http://www.a.jp:80 www.a.jp:80)で link(mailto:ada@a.jp ada@a.jp)へ',
    ],
    [
        'http://a.jp/b1から http://a.jp/京',
        'link(http://a.jp/b1 http://a.jp/b1)から link(http://a.jp/%E4%BA%AC http://a.jp/京)',
    ],
    ['steam://run/1 ftp://a.org HTTP://a.org', 'link(steam://run/1 steam://run/1) ftp://a.org HTTP://a.org'],
    ['**[<ftp://a.org>](/b) c** d', 'strong(link(/b ftp://a.org) c) d'],
    ['[a](javascript:b) ![c](d.png)', '[a](javascript:b) image(d.png c)'],
    ['\\\\a\\_b_ (C:\\.d\\_e) \\*f\\\\g', '\\\\a\\_b_ (C:\\.d\\_e) *f\\g'],
    ['[](http://a.org) [ ](b)', 'link(http://a.org http://a.org) link(b  b)'],
    ['+', '+'],
    ['[]() f = []() {}; ![]()', '[]() f = []() {}; ![]()'],
    ['##', '##'],
    ['>:(', '>:('],
    ['> $50 for @sam', '> $50 for atMention(sam)'],
    ['- 5 °C', '- 5 °C'],
    ['a <b>*c*</b>\nd', 'a <b>emph(c)</b>softBreak()d'],
    ['![a *b*](c =30x20) ![](d =x9) [f](g =3)', 'image(c 30 20 a *b*) image(d 9) link(g f)'],
])('parses the text "%s"', (text, expected) => {
    // The paragraph is added here, so a text that yields any other block, or a second one, belongs
    // in the next table.
    expect(parseToOutline(text)).toBe(`paragraph(${expected})`);
});

// A list shows its start and an item its number: "1. a, 1. b" counts up to 2, while 15, 30 and 10
// are kept. Bullet and numbered lists look alike here. The sixth nested list stays text, as "- f"
// shows. A code block ends with its language, if the first line has one; otherwise that line is
// code. Link definitions vanish when used and stay visible when not. Rows of a table get as many
// cells as the header: missing ones are added empty, and surplus ones go into the last cell,
// joined by " | ".
it.each([
    ['#news\n# News', 'paragraph(hashtag(news)) heading(1 News)'],
    ['0. a\n1. b', 'list(0 item(0 paragraph(a))item(1 paragraph(b)))'],
    ['98. a\n99. b\n    - c', 'list(98 item(98 paragraph(a))item(99 paragraph(b)list(1 item(1 paragraph(c)))))'],
    ['15. a\n30. b\n10. c', 'list(15 item(15 paragraph(a))item(30 paragraph(b))item(10 paragraph(c)))'],
    ['1. a\n1. b', 'list(1 item(1 paragraph(a))item(2 paragraph(b)))'],
    [
        '- a\n  - b\n    - c\n      - d\n        - *e*\n          - f\n        - g\n  - h\n\n*i*',
        'list(1 item(1 paragraph(a)list(1 item(1 paragraph(b)list(1 item(1 paragraph(c)list(1 item(1 paragraph(d)' +
            'list(1 item(1 paragraph(emph(e)softBreak()- f))item(2 paragraph(g))))))))item(2 paragraph(h))))) ' +
            'paragraph(emph(i))',
    ],
    ['```a = 1\nb = 2\n```', 'codeBlock(a = 1\nb = 2\n)'],
    ['```  .-.\n (o.o)```', 'codeBlock(  .-.\n (o.o))'],
    ['```.-.\n|_|\n```\n```1\n2\n```', 'codeBlock(.-.\n|_|\n) codeBlock(1\n2\n)'],
    ['````\n```\na\n```\n````', 'codeBlock(```\na\n```\n)'],
    ['a ```\nb\n``` c', 'paragraph(a ```softBreak()b) codeBlock(c\n)'],
    ['```SQL a\nb\n```', 'codeBlock(a\nb\n SQL)'],
    ['```js title="a.js" {1,3-4}\na\n```\n```js{2}\nb\n```', 'codeBlock(a\n js) codeBlock(b\n js)'],
    ['```js title="a.js" b\nc\n```', 'codeBlock(js title="a.js" b\nc\n)'],
    ['```json{"a":1}\n```', 'codeBlock(json{"a":1}\n)'],
    ['```SELECT\n* FROM a\n```', 'codeBlock(SELECT\n* FROM a\n)'],
    ['> > a\n> b\nc', 'blockQuote(blockQuote(paragraph(a))paragraph(b)) paragraph(c)'],
    ['```JS\n@sam\n\n```\n> a', 'codeBlock(@sam\n\n JS) blockQuote(paragraph(a))'],
    [
        '[b]: http://c\n\n[1] [a][A]\n\n[1]: http://d\n[a]: http://e',
        'paragraph([b]: link(http://c http://c)) paragraph(link(http://d 1) link(http://e a))',
    ],
    ['[a]: b\n\n[a]', 'paragraph([a]: b) paragraph([a])'],
    [
        '- [a]: http://b\n- [a]: http://c',
        'list(1 item(1 paragraph([a]: link(http://b http://b)))item(2 paragraph([a]: link(http://c http://c))))',
    ],
    ['<div>\n*a*\n</div>', 'htmlBlock(<div>\n*a*\n</div>)'],
    [
        'a | b\n--|:-:\n*c* \\| d',
        'table(tableRow(tableCell(a)tableCell(center b))tableRow(tableCell(emph(c) | d)tableCell(center)))',
    ],
    [
        '|a|b|\n|-|-|\n|c|`d|e`|f| |',
        'table(tableRow(tableCell(a)tableCell(b))tableRow(tableCell(c)tableCell(code(d | e) | f)))',
    ],
])('parses the blocks "%s"', (text, expected) => {
    // Nothing is wrapped around the expected text here, so each row spells out all its blocks.
    expect(parseToOutline(text)).toBe(expected);
});

// The list names the same scheme twice, differing only in case. The address must still give
// exactly one link.
it('finds links if the server lists a default scheme in upper case', () => {
    const {children} = parse('http://a.org', {autolinkedUrlSchemes: ['http', 'HTTP'], minimumHashtagLength: 3});
    expect(children.map(outline)).toEqual(['paragraph(link(http://a.org http://a.org))']);
});

// The first three marks nest when repeated, and the others put many nodes side by side, so both
// the depth and the number of nodes are put to the test.
it.each([
    ['> ', 50],
    ['- ', 50],
    ['- > ', 50],
    ['*a* ', 4000],
    ['[a](b) ', 2400],
    ['@a ', 5000],
    ['```\na\n```\n', 1600],
])('keeps the text of a message with too many "%s"', (mark, count) => {
    const text = `${mark.repeat(count)}end`;
    // Returns the depth of the deepest node and the number of nodes, including the given one. A
    // document with one paragraph that holds one text has depth 2 and count 3.
    const measure = (node: MarkdownNode, depth = 0): {depth: number; count: number} => {
        const children = (node.children ?? []).map(child => measure(child, depth + 1));
        // A leaf has no children to spread, so its own depth remains the maximum, and the sum
        // starts at 1 for the node itself.
        return {
            depth: Math.max(depth, ...children.map(child => child.depth)),
            count: children.reduce((sum, child) => sum + child.count, 1),
        };
    };
    const document = parse(text, {autolinkedUrlSchemes: [], minimumHashtagLength: 3});
    const size = measure(document);
    // Fifty nested quotes would reach a depth of more than 50 if each became a node.
    expect(size.depth).toBeLessThan(20);
    // Likewise, 4000 emphasized letters would give more than 4000 nodes.
    expect(size.count).toBeLessThan(100);
    // Staying below the limits must not cut the message: the word after the last mark still has to
    // be there.
    expect(document.children.map(outline).join()).toContain('end');
});
