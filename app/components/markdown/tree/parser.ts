import MarkdownIt, {type StateBlock} from 'markdown-it';
import {recogniseAddresses} from './url_schemes';

/** A phone has no room for more in one another. A list takes two levels. */
export const MAX_NESTING = 12;

/** The longest message has room for no more of them. Rows that are short of cells would get them all the same. */
const MAX_CELLS = 4096;

/** Reads markdown. Texts stay apart, so that "\@sam" mentions nobody. */
export const parser = new MarkdownIt({html: true, linkify: true, maxNesting: MAX_NESTING}).disable('text_join');
parser.normalizeLinkText = text => text;
recogniseAddresses(parser.linkify);

const {ruler} = parser.block;

const [readTable = () => false] = ruler.getRules('');

/** Reads a table up to its last permitted row. What follows is text. */
function readShortTable(state: StateBlock, line: number, end: number, silent: boolean): boolean {
    const isTable = readTable(state, line, end, true);
    if (!isTable || silent) {
        return isTable;
    }
    const columns = state.src.slice(state.bMarks[line], state.eMarks[line]).split('|').length;
    const rows = Math.ceil(MAX_CELLS / columns);
    return readTable(state, line, Math.min(end, line + 2 + rows), false);
}
ruler.at('table', readShortTable, {alt: ['paragraph', 'reference']});

/** Reads what is nested too deeply as text, up to the end of the block that contains it. The parser would drop it. */
function readDeepText(state: StateBlock, line: number, lastLine: number): boolean {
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
ruler.before('table', 'deep_text', readDeepText);

/** An image's size is written where its title would stand: `![plan](plan.png =300x200)`. */
export const IMAGE_SIZE = /=(?<width>\d*)(?:x(?<height>\d*))?(?=[\s)]|$)/y;

const {parseLinkTitle} = parser.helpers;
parser.helpers.parseLinkTitle = (text, start, ...rest) => {
    IMAGE_SIZE.lastIndex = start;
    const [size] = IMAGE_SIZE.exec(text) ?? [];
    return size
        ? {ok: true, can_continue: false, marker: 0, pos: start + size.length, str: size}
        : parseLinkTitle(text, start, ...rest);
};
