import {toSpokenName} from '@/model/emojis/emojis';
import type {MarkdownNode, NodeOf, NodeType} from './nodes';

const joinChildren = ({children}: {children: MarkdownNode[]}): string => children.map(toPlainText).join('');

/** The text of each type of node. Other types, such as lists and images, are left out of a preview. */
const NODE_TEXTS: {[T in NodeType]?: (node: NodeOf<T>) => string} = {
    document: ({children}) => children.map(toPlainText).filter(Boolean).join(' '),
    paragraph: joinChildren,
    heading: joinChildren,
    text: ({literal}) => literal,
    emph: joinChildren,
    strong: joinChildren,
    del: joinChildren,
    code: ({literal}) => literal,
    link: joinChildren,
    atMention: ({mentionName}) => `@${mentionName}`,
    channelLink: ({channelName}) => `~${channelName}`,
    hashtag: ({hashtag}) => `#${hashtag}`,
    softBreak: () => ' ',
    hardBreak: () => ' ',
};

/** Returns the text of a node on one line, without emoji, images, lists, quotes, tables and code blocks. */
export const toPlainText = (node: MarkdownNode): string =>
    (NODE_TEXTS[node.type] as ((node: MarkdownNode) => string) | undefined)?.(node) ?? '';

/** The separators of blocks. The children of other nodes follow each other without one. */
const SEPARATORS: {[T in NodeType]?: string} = {
    document: ' ',
    blockQuote: ' ',
    item: ' ',
    list: ', ',
    table: ', ',
    tableRow: ', ',
};

const getNumber = (parent: MarkdownNode, child: MarkdownNode): string =>
    parent.type === 'list' && parent.ordered && child.type === 'item' ? `${child.index}. ` : '';

/** Returns everything that a node says, for screen readers, including the names of emoji and the numbers of lists. */
export function toSpokenText(node: MarkdownNode): string {
    if (node.type === 'emoji') {
        return toSpokenName(node.emojiName);
    }
    if (node.children) {
        return node.children
            .map(child => getNumber(node, child) + toSpokenText(child))
            .filter(Boolean)
            .join(SEPARATORS[node.type] ?? '');
    }
    return 'literal' in node ? node.literal : toPlainText(node);
}

/** Returns the plain text of a message, or everything that it says if it has nothing but lists, quotes or code. */
export const toPreview = (document: MarkdownNode): string => toPlainText(document).trim() || toSpokenText(document);
