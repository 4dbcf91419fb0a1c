interface Leaf {
    children?: undefined;
}

interface Container {
    children: MarkdownNode[];
}

/** What a message is made of, and what each kind of node holds. No two texts stand next to one another. */
interface Nodes {
    document: Container;
    /** Those that are not the first in their block keep a distance. */
    paragraph: Container & {first: boolean};
    heading: Container & {level: number};
    blockQuote: Container;
    list: Container & {ordered: boolean; start: number};
    item: Container & {index: number};
    codeBlock: Leaf & {literal: string; language: string};
    htmlBlock: Leaf & {literal: string};
    thematicBreak: Leaf;

    text: Leaf & {literal: string};
    emph: Container;
    strong: Container;
    del: Container;
    code: Leaf & {literal: string};
    link: Container & {href: string};
    image: Container & {src: string};
    emoji: Leaf & {emojiName: string; literal: string};
    atMention: Leaf & {mentionName: string};
    channelLink: Leaf & {channelName: string};
    hashtag: Leaf & {hashtag: string};
    softBreak: Leaf;
    hardBreak: Leaf;
    editedIndicator: Leaf & {isInParagraph: boolean};
}

export type NodeType = keyof Nodes;
export type NodeOf<T extends NodeType> = {type: T} & Nodes[T];
export type MarkdownNode = {[T in NodeType]: NodeOf<T>}[NodeType];
export type MarkdownContainer = Extract<MarkdownNode, Container>;
