import type {Size} from '@/model/files/images';

interface Leaf {
    children?: undefined;
}

interface Container {
    children: MarkdownNode[];
    /** Its first part stands before an image that was taken out of it. */
    continue?: boolean;
}

export type Alignment = '' | 'left' | 'center' | 'right';

/** What a message is made of, and what each kind of node holds. No two texts stand next to one another. */
interface Nodes {
    document: Container;
    paragraph: Container;
    heading: Container & {level: number};
    blockQuote: Container;
    list: Container & {ordered: boolean; start: number};
    item: Container & {index: number};
    codeBlock: Leaf & {literal: string; language: string};
    htmlBlock: Leaf & {literal: string};
    thematicBreak: Leaf;
    /** Its rows have a cell for each column; the first one names the columns. */
    table: Container;
    tableRow: Container;
    tableCell: Container & {align: Alignment};

    text: Leaf & {literal: string};
    emph: Container;
    strong: Container;
    del: Container;
    code: Leaf & {literal: string};
    link: Container & {href: string};
    /** Its children are the text that stands for it; its size, if any, is the one that was written beside it. */
    image: Container & {src: string; size?: Partial<Size>; linkDestination?: string};
    emoji: Leaf & {emojiName: string; literal: string};
    atMention: Leaf & {mentionName: string; isOwn?: boolean};
    channelLink: Leaf & {channelName: string};
    hashtag: Leaf & {hashtag: string};
    /** Words that mean the user. */
    mentionHighlight: Container;
    softBreak: Leaf;
    hardBreak: Leaf;
    editedIndicator: Leaf & {isInParagraph: boolean};
}

export type NodeType = keyof Nodes;
export type NodeOf<T extends NodeType> = {type: T} & Nodes[T];
export type MarkdownNode = {[T in NodeType]: NodeOf<T>}[NodeType];
export type MarkdownContainer = Extract<MarkdownNode, Container>;
