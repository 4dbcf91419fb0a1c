import type {MarkdownNode, NodeOf, NodeType} from './nodes';

const joined = ({children}: {children: MarkdownNode[]}): string => children.map(toPlainText).join('');

/** The words of each kind of node. Those that aren't here are no part of what somebody says in a line. */
const WORDS: {[T in NodeType]?: (node: NodeOf<T>) => string} = {
    document: ({children}) => children.map(toPlainText).filter(Boolean).join(' '),
    paragraph: joined,
    heading: joined,
    text: ({literal}) => literal,
    emph: joined,
    strong: joined,
    del: joined,
    code: ({literal}) => literal,
    link: joined,
    atMention: ({mentionName}) => `@${mentionName}`,
    channelLink: ({channelName}) => `~${channelName}`,
    hashtag: ({hashtag}) => `#${hashtag}`,
    softBreak: () => ' ',
    hardBreak: () => ' ',
};

export const toPlainText = (node: MarkdownNode): string =>
    (WORDS[node.type] as ((node: MarkdownNode) => string) | undefined)?.(node) ?? '';
