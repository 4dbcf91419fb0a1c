import type {Token} from 'markdown-it';
import {getDisplayNameForLanguage, isUnnamedLanguage} from '@/model/posts/code_languages';
import {addListItemIndices} from './add_list_item_indices';
import {splitText} from './chat_syntax';
import {combineTextNodes} from './combine_text_nodes';
import type {Alignment, MarkdownContainer, MarkdownNode, NodeOf, NodeType} from './nodes';
import {IMAGE_SIZE, MAX_NESTING, parser} from './parser';
import {registerSchemes, urlFilter} from './url_schemes';

export interface ParseOptions {
    /** URLs with these schemes become links without markup. */
    autolinkedUrlSchemes: readonly string[];
    minimumHashtagLength: number;
}

function parseImageSize(title: string): NodeOf<'image'>['size'] {
    IMAGE_SIZE.lastIndex = 0;
    const {width, height} = IMAGE_SIZE.exec(title)?.groups ?? {};
    return width || height ? {width: Number(width) || undefined, height: Number(height) || undefined} : undefined;
}

const getAttribute = (token: Token, name: string) => String(token.attrGet(name) ?? '');

const tableCell = (token: Token): MarkdownContainer => ({
    type: 'tableCell',
    align: getAttribute(token, 'style').replace('text-align:', '') as Alignment,
    children: [],
});

const CONTAINERS: Record<string, (token: Token) => MarkdownContainer> = {
    paragraph_open: () => ({type: 'paragraph', children: []}),
    heading_open: ({tag}) => ({type: 'heading', level: Number(tag.slice(1)), children: []}),
    blockquote_open: () => ({type: 'blockQuote', children: []}),
    bullet_list_open: () => ({type: 'list', ordered: false, start: 1, children: []}),
    ordered_list_open: token => ({
        type: 'list',
        ordered: true,
        start: Number(token.attrGet('start') ?? 1),
        children: [],
    }),
    list_item_open: ({info}) => ({type: 'item', index: Number(info), children: []}),
    table_open: () => ({type: 'table', children: []}),
    tr_open: () => ({type: 'tableRow', children: []}),
    th_open: tableCell,
    td_open: tableCell,
    em_open: () => ({type: 'emph', children: []}),
    strong_open: () => ({type: 'strong', children: []}),
    s_open: () => ({type: 'del', children: []}),
    link_open: token => ({
        type: 'link',
        href: getAttribute(token, 'href'),
        isUrl: token.info === 'auto',
        children: [],
    }),
};

/** Nothing but a title and marked lines, as documentation has them behind a language: `title="app.py" {1,4-6}`. */
const ATTRIBUTES = /^(?:\s+title="[^"]*"|\s*\{[\d,-]+\})*$/;

/**
 * Only the name of a language may stand behind the first "```", with attributes, which aren't shown. Other text there
 * becomes the first line of the code. Many users begin with the code at once, or go on with their message behind the last
 * "```", which can begin another block. They also end the message with "```" in the last line of the code.
 */
function codeBlock({content, info, markup}: Token): MarkdownNode {
    const code = content.endsWith(markup) ? content.slice(0, content.length - markup.length) : content;
    const text = info.trim();
    const [word = ''] = text.split(/\s|(?=\{[\d,-]+\})/, 1);
    const hasOnlyAttributes = ATTRIBUTES.test(text.slice(word.length));
    const isLanguage = getDisplayNameForLanguage(word) || (hasOnlyAttributes && isUnnamedLanguage(word) && code.trim());
    const language = isLanguage ? word : '';
    // Without a language, this may be the first line of a drawing, which keeps its indentation. A single space before a word
    // is none.
    const rest = language ? text.slice(word.length).trim() : info.trimEnd().replace(/^ (?=\w)/, '');
    const firstLine = language && hasOnlyAttributes ? '' : rest;
    return {type: 'codeBlock', literal: firstLine ? `${firstLine}\n${code}` : code, language};
}

const LEAVES: Record<string, (token: Token) => MarkdownNode> = {
    text_special: ({content}) => ({type: 'text', literal: content}),
    html_inline: ({content}) => ({type: 'text', literal: content}),
    html_block: ({content}) => ({type: 'htmlBlock', literal: content}),
    code_inline: ({content}) => ({type: 'code', literal: content}),
    code_block: codeBlock,
    fence: codeBlock,
    softbreak: () => ({type: 'softBreak'}),
    hardbreak: () => ({type: 'hardBreak'}),
    image: token => ({
        type: 'image',
        src: getAttribute(token, 'src'),
        size: parseImageSize(getAttribute(token, 'title')),
        children: token.content ? [{type: 'text', literal: token.content}] : [],
    }),
    hr: () => ({type: 'thematicBreak'}),
};

const isBlank = (node: MarkdownNode): boolean => node.type === 'text' && !node.literal.trim();

function append({children}: MarkdownContainer, node: MarkdownNode): void {
    if (node.type !== 'text' || node.literal) {
        children.push(node);
    }
}

function appendTokens(root: MarkdownContainer, tokens: Token[], options: ParseOptions): void {
    const open = [root];
    let isUrl = false;
    for (const token of tokens) {
        const parent = open.at(-1) ?? root;
        const leaf = LEAVES[token.type]?.(token);
        if (token.nesting > 0) {
            open.push(openContainer(token, parent, open.length, options));
        } else if (token.nesting < 0) {
            open.pop();
            if (parent.type === 'link' && parent.children.every(isBlank)) {
                // Without a text, nobody would see the link.
                append(parent, {type: 'text', literal: parent.href});
            }
        } else if (token.type === 'inline') {
            appendTokens(parent, token.children ?? [], options);
        } else if (isUrl) {
            // The ":x:" in the URL of a shared document is no emoji.
            append(parent, {type: 'text', literal: token.content});
        } else if (token.type === 'text') {
            const isInLink = open.some(({type}) => type === 'link');
            for (const node of splitText(token.content, options.minimumHashtagLength, isInLink)) {
                append(parent, node);
            }
        } else if (leaf) {
            append(parent, leaf);
        }
        isUrl = token.nesting > 0 && token.info === 'auto';
    }
}

/** Adds a container and returns it as the parent of the next nodes. Returns the parent if the token has no node. */
function openContainer(
    token: Token,
    parent: MarkdownContainer,
    depth: number,
    options: ParseOptions,
): MarkdownContainer {
    const node = CONTAINERS[token.type]?.(token);
    const isRefused = node?.type === 'link' && node.isUrl && !urlFilter(node.href, options.autolinkedUrlSchemes);
    if (!node || depth > MAX_NESTING || isRefused) {
        return parent;
    }
    parent.children.push(node);
    return node;
}

/** A message with more markup is shown as plain text, because rendering it would block a phone. */
const MAX_RENDER_COST = 2000;

/**
 * The cost of rendering a node, by default 1. Rows and cells are free, because a message shows only a preview of a
 * table.
 */
const RENDER_COSTS: {[T in NodeType]?: number} = {
    text: 0,
    softBreak: 0,
    hardBreak: 0,
    tableRow: 0,
    tableCell: 0,
    table: 10,
    codeBlock: 5,
    image: 5,
};

const getRenderCost = ({type, children = []}: MarkdownNode): number =>
    children.reduce((sum, child) => sum + getRenderCost(child), RENDER_COSTS[type] ?? 1);

/**
 * An answer such as "+", ">:(", "> 50" or "- 5 °C". As the mark of a list, heading or quote, its first character would not
 * be shown.
 */
const SIGNED_ANSWER = /^(?:[-+*]|#+|>\S{0,3}|[-+>]=? *\p{Sc}?\d.*)$/u;

const toParagraph = (text: string): NodeOf<'document'> => ({
    type: 'document',
    children: [{type: 'paragraph', children: [{type: 'text', literal: text}]}],
});

/**
 * Parses markdown with mentions, channels, hashtags and emoji. Formulas stay plain text. So does a text with too much
 * markup to render.
 */
export function parse(text: string, options: ParseOptions): NodeOf<'document'> {
    registerSchemes(parser.linkify, options.autolinkedUrlSchemes);
    const document: NodeOf<'document'> = {type: 'document', children: []};
    const answer = text.trim();
    const source = SIGNED_ANSWER.test(answer) ? `\\${answer}` : text;
    appendTokens(document, parser.parse(source, {}), options);
    return getRenderCost(document) > MAX_RENDER_COST
        ? toParagraph(text)
        : addListItemIndices(combineTextNodes(document));
}
