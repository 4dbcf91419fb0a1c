import MarkdownIt, {type StateBlock, type Token} from 'markdown-it';
import {EMOJI_CODE} from '@/model/emojis/emojis';
import {CJK} from './highlight_mentions';
import {registerLinkPatterns} from './url_schemes';

/** The maximum depth of nested nodes, for which a phone has room. A list takes two levels. */
export const MAX_NESTING = 12;

/** Limits the size of a table. The parser adds missing cells to short rows, so a small text could create many cells. */
const MAX_CELLS = 4096;

/**
 * The markdown parser. Blocks beyond `MAX_NESTING` and the last rows of huge tables become plain text. The rule
 * `text_join` is disabled to keep the escaped "@" of "\@sam" apart, which is no mention.
 */
export const parser = new MarkdownIt({html: true, linkify: true, maxNesting: MAX_NESTING}).disable('text_join');
parser.normalizeLinkText = text => text;
registerLinkPatterns(parser.linkify);

const {State} = parser.inline;

/**
 * The characters beside the "*" of a product such as "12*4,50" or "B2*price", or of a word such as the German
 * "Kolleg*innen". Scripts without capital letters, such as Thai, often have no space before an emphasised word.
 */
const INSIDE_WORD = /^(?:\p{Cased}{2}|\p{N}[\p{L}\p{N}]|\p{L}\p{N})$/u;

/** The characters beside the "_" and "*" of faces such as "(^_^;)", ">_<" and "(*´▽｀*)". */
const EYES = /^(?:[\^<>;=・･-]{2}|\([\^´]|[\^｀]\))$/;

/**
 * Lets bold, italic and crossed-out text begin and end beside any Chinese, Japanese or Korean character. Markdown wants a
 * space between a letter and punctuation there, as in "**注意：**请大家", but these languages have none. The library
 * `markdown-it-cjk-friendly` gives the same result, but is 5 kB larger, and changes text with symbols such as "☎︎".
 *
 * Keeps the "*" of products and inside words, and the marks in faces. Without them, "12*4,50 + 3*8" would read
 * "124,50 + 38", and "Kolleg*innen und Freund*innen" would mean women only.
 */
parser.inline.State = class extends State {
    override scanDelims(start: number, canSplitWord: boolean) {
        const marks = super.scanDelims(start, canSplitWord);
        const before = this.src.charAt(start - 1);
        const after = this.src.charAt(start + marks.length);
        if (EYES.test(before + after)) {
            return {...marks, can_open: false, can_close: false};
        }
        if (canSplitWord && CJK.test(before + after)) {
            // The "*" in "円*2名" can belong to a product, but also begin italic text, as in "は*12:30*に".
            const isFactor = marks.length === 1 && /\p{N}/u.test(after);
            return {...marks, can_open: /\S/.test(after), can_close: /\S/.test(before) && !isFactor};
        }
        const isText = marks.length === 1 && INSIDE_WORD.test(before + after);
        return isText ? {...marks, can_open: false, can_close: false} : marks;
    }
};

const {ruler} = parser.block;

const noRule = () => false;
/** The library's rules for tables and for the targets of links. Between them are code, fences, quotes, lines and lists. */
const [parseTable = noRule, , , , , , parseReference = noRule] = ruler.getRules('');

/**
 * Adds surplus cells to the last cell of their row. The parser drops them. A "|" inside code begins a cell, too, so
 * "`a | b` | c" has three.
 */
function keepSurplusCells(state: StateBlock, table: Token[]): void {
    const rows = table.filter(({type}) => type === 'tr_open');
    const cells = table.filter(({type}) => type === 'inline');
    const columns = cells.length / rows.length;
    rows.forEach(({map}, index) => {
        const lastCell = cells[(index + 1) * columns - 1];
        if (map && lastCell) {
            const surplus = state
                .getLines(...map, state.blkIndent, false)
                .trim()
                .replace(/^\|/, '')
                .split(/(?<!\\)\|/)
                .slice(columns)
                .map(text => text.trim())
                .filter(Boolean);
            lastCell.content = [lastCell.content, ...surplus].join(' | ');
        }
    });
}

/** Parses a table up to `MAX_CELLS`. The rows after that are parsed as text. */
function parseLimitedTable(state: StateBlock, line: number, end: number, silent: boolean): boolean {
    const isTable = parseTable(state, line, end, true);
    if (!isTable || silent) {
        return isTable;
    }
    const columns = state.src.slice(state.bMarks[line], state.eMarks[line]).split('|').length;
    const rows = Math.ceil(MAX_CELLS / columns);
    const firstToken = state.tokens.length;
    parseTable(state, line, Math.min(end, line + 2 + rows), false);
    keepSurplusCells(state, state.tokens.slice(firstToken));
    return true;
}
ruler.at('table', parseLimitedTable, {alt: ['paragraph', 'reference']});

// Ends a quote after its last line with a ">". Markdown would add the next line, where users write their answer.
ruler.before('table', 'quote_end', (state, _line, _end, silent) => silent && state.parentType === 'blockquote', {
    alt: ['blockquote'],
});

/** Parses blocks beyond the maximum depth as text, up to the end of their parent. The parser would drop them. */
function parseDeepText(state: StateBlock, line: number, lastLine: number): boolean {
    if (state.level < MAX_NESTING - 2) {
        return false;
    }
    const isInside = (index: number) => state.isEmpty(index) || (state.sCount[index] ?? 0) >= state.blkIndent;
    let end = line + 1;
    while (end < lastLine && isInside(end)) {
        end += 1;
    }
    state.push('paragraph_open', 'p', 1);
    const text = state.push('inline', '', 0);
    text.content = state.getLines(line, end, state.blkIndent, false).trim();
    text.children = [];
    state.push('paragraph_close', 'p', -1);
    state.line = end;
    return true;
}
ruler.before('table', 'deep_text', parseDeepText);

/** Matches a label such as "[1]" if a URL follows, unlike in "[Monday]: Ada". */
const LABEL = /\[[^[\]]+\](?=:\s*(?:\S+:\/\/|mailto:|www\.))/y;

/**
 * Parses the target of links such as "[1]" only if the text has such a link. Targets are invisible, so a message like
 * "[Agenda]: https://a.org/b" would be empty. A label before several URLs, as in a log, is shown as text.
 */
function parseUsedReference(state: StateBlock, line: number, end: number, silent: boolean): boolean {
    LABEL.lastIndex = (state.bMarks[line] ?? 0) + (state.tShift[line] ?? 0);
    const label = LABEL.exec(state.src)?.[0].toLowerCase();
    if (!label) {
        return false;
    }
    const text = state.src.toLowerCase();
    const isRepeated = (part: string) => text.indexOf(part) !== text.lastIndexOf(part);
    return isRepeated(label) && !isRepeated(`${label}:`) && parseReference(state, line, end, silent);
}
ruler.at('reference', parseUsedReference);

/**
 * Matches the size of an image, which takes the place of the title: `![plan](plan.png =300x200)`. The match starts at
 * `lastIndex`.
 */
export const IMAGE_SIZE = /=(?<width>\d*)(?:x(?<height>\d*))?(?=[\s)]|$)/y;

const {parseLinkTitle} = parser.helpers;
parser.helpers.parseLinkTitle = (text, start, ...rest) => {
    IMAGE_SIZE.lastIndex = start;
    const [size] = IMAGE_SIZE.exec(text) ?? [];
    return size
        ? {ok: true, can_continue: false, marker: 0, pos: start + size.length, str: size}
        : parseLinkTitle(text, start, ...rest);
};

/** The rest of a Windows path after its drive, as in "C:\plans", or a path that begins with a server: "\\files\plans". */
const WINDOWS_PATH = /(?:(?<=\b[a-z]:)|(?<![\w\\])\\(?=\\[\w.-]+\\))\\[^\s*?"<>|[\]`]+/iy;

/** Makes the parser keep matches of a sticky pattern as they are. */
function keepText(name: string, pattern: RegExp): void {
    parser.inline.ruler.before('escape', name, (state, silent) => {
        pattern.lastIndex = state.pos;
        const [text = ''] = pattern.exec(state.src) ?? [];
        state.pos += text.length;
        if (!silent) {
            state.pending += text;
        }
        return text !== '';
    });
}

// Without its backslashes, a copied Windows path leads nowhere.
keepText('windows_path', WINDOWS_PATH);
// The arm of this face is no escape.
keepText('shrug', /(?<=¯)\\_\(ツ\)_\/(?=¯)/y);
// The "_" in emoji such as ":_yes_:" doesn't begin italic text.
keepText('emoji', new RegExp(EMOJI_CODE, 'iy'));
// As a link without a text and an address, the "[]()" in some code would not be shown.
keepText('empty_link', /!?\[\]\(\)/y);
