/*
 * Turns a message into a tree of nodes. markdown-it delivers a flat list of tokens, which `fill`
 * walks with a stack of open containers, building nodes from `CONTAINERS` and `LEAVES` and passing
 * plain text to `splitText` for mentions, hashtags and the like. The parser is shared, so `parse`
 * has to set the link schemes before it reads each text.
 */
import MarkdownIt, {type Token} from 'markdown-it';
import {splitText} from './chat_syntax';
import type {MarkdownContainer, MarkdownNode, NodeOf} from './tree';
import {recogniseAddresses, recogniseSchemes, urlFilter} from './url_schemes';

export interface ParseOptions {
    /** Whose addresses become links without further markup. */
    autolinkedUrlSchemes: readonly string[];
    /**
     * Counted without the "#": with a minimum of 3, "#ab" stays text.
     */
    minimumHashtagLength: number;
}

// Texts stay apart until here, so that "\@sam" mentions nobody.
const parser = new MarkdownIt({html: true, linkify: true}).disable(['table', 'text_join']);
// markdown-it would decode the address for display. This keeps it as typed.
parser.normalizeLinkText = text => text;
recogniseAddresses(parser.linkify);

const attribute = (token: Token, name: string) => String(token.attrGet(name) ?? '');

/**
 * Functions, because `fill` changes the nodes and each token needs its own `children`. `first` and
 * `index` are starting values that `fill` sets once it knows the parent.
 */
const CONTAINERS: Record<string, (token: Token) => MarkdownContainer> = {
    paragraph_open: () => ({type: 'paragraph', first: true, children: []}),
    heading_open: ({tag}) => ({type: 'heading', level: Number(tag.slice(1)), children: []}),
    blockquote_open: () => ({type: 'blockQuote', children: []}),
    bullet_list_open: () => ({type: 'list', ordered: false, start: 1, children: []}),
    ordered_list_open: token => ({
        type: 'list',
        ordered: true,
        start: Number(token.attrGet('start') ?? 1),
        children: [],
    }),
    list_item_open: () => ({type: 'item', index: 1, children: []}),
    em_open: () => ({type: 'emph', children: []}),
    strong_open: () => ({type: 'strong', children: []}),
    s_open: () => ({type: 'del', children: []}),
    link_open: token => ({type: 'link', href: attribute(token, 'href'), children: []}),
};

const codeBlock = ({content, info}: Token): MarkdownNode => ({
    type: 'codeBlock',
    literal: content,
    language: info.trim().split(/\s/)[0] ?? '',
});

const LEAVES: Record<string, (token: Token) => MarkdownNode> = {
    // Escaped characters skip `splitText`, unlike tokens of type "text".
    text_special: ({content}) => ({type: 'text', literal: content}),
    html_inline: ({content}) => ({type: 'text', literal: content}),
    html_block: ({content}) => ({type: 'htmlBlock', literal: content}),
    code_inline: ({content}) => ({type: 'code', literal: content}),
    code_block: codeBlock,
    fence: codeBlock,
    softbreak: () => ({type: 'softBreak'}),
    hardbreak: () => ({type: 'hardBreak'}),
    // The description is kept as one raw text, without nodes for markup in it.
    image: token => ({type: 'image', src: attribute(token, 'src'), children: [{type: 'text', literal: token.content}]}),
    hr: () => ({type: 'thematicBreak'}),
};

function append({children}: MarkdownContainer, node: MarkdownNode): void {
    const last = children.at(-1);
    if (node.type !== 'text') {
        children.push(node);
    } else if (last?.type === 'text') {
        // Joins neighbouring texts that come from separate tokens: "a " and "<b>" become "a <b>".
        last.literal += node.literal;
    } else if (node.literal) {
        children.push(node);
    }
}

function fill(root: MarkdownContainer, tokens: Token[], options: ParseOptions): void {
    const open = [root];
    for (const token of tokens) {
        const parent = open.at(-1) ?? root;
        const container = CONTAINERS[token.type]?.(token);
        const leaf = LEAVES[token.type]?.(token);
        const isAutolink = container?.type === 'link' && token.info === 'auto';
        if (isAutolink && !urlFilter(container.href, options.autolinkedUrlSchemes)) {
            // Its text becomes a part of what it stands in.
            open.push(parent);
        } else if (container) {
            if (container.type === 'paragraph') {
                container.first = parent.children.length === 0;
            }
            if (parent.type === 'list' && container.type === 'item') {
                // The second item of a list from 98 gets 98 + 1 = 99.
                container.index = parent.start + parent.children.length;
            }
            parent.children.push(container);
            open.push(container);
        } else if (token.nesting < 0) {
            // Relies on every opening token having pushed one entry. A syntax whose opening token
            // is missing from `CONTAINERS` would close its parent here.
            open.pop();
        } else if (token.type === 'inline') {
            fill(parent, token.children ?? [], options);
        } else if (token.type === 'text') {
            // Looks at all open containers, since the parent may be `emph` within a link.
            const isInLink = open.some(({type}) => type === 'link');
            for (const node of splitText(token.content, options.minimumHashtagLength, isInLink)) {
                append(parent, node);
            }
        } else if (leaf) {
            append(parent, leaf);
        }
    }
}

/** Reads a message: markdown, and what chats add to it. Tables and formulas stay the text that they were written as. */
export function parse(text: string, options: ParseOptions): NodeOf<'document'> {
    recogniseSchemes(parser.linkify, options.autolinkedUrlSchemes);
    const document: NodeOf<'document'> = {type: 'document', children: []};
    fill(document, parser.parse(text, {}), options);
    return document;
}
