import type {Size} from '@/model/files/images';

interface Leaf {
    children?: undefined;
}

interface Container {
    children: MarkdownNode[];
    /** Whether this part follows an image that `pullOutImages` moved out of the node. */
    continue?: boolean;
}

export type Alignment = '' | 'left' | 'center' | 'right';

/** The types of nodes with their fields. Adjacent text nodes are merged. */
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
    /** Each row has a cell for every column. The first row is the header. */
    table: Container;
    tableRow: Container;
    tableCell: Container & {align: Alignment};

    text: Leaf & {literal: string};
    emph: Container;
    strong: Container;
    del: Container;
    code: Leaf & {literal: string};
    /** `isUrl` is true if the text is the URL itself. */
    link: Container & {href: string; isUrl: boolean};
    /**
     * The children are the alternative text. The size is set if the message gives one: `![plan](plan.png =300x200)`.
     * `linkDestination` is the URL of the link around the image.
     */
    image: Container & {src: string; size?: Partial<Size>; linkDestination?: string};
    emoji: Leaf & {emojiName: string; literal: string};
    /** `isOwn` is true for a mention of the signed-in user. */
    atMention: Leaf & {mentionName: string; isOwn?: boolean};
    channelLink: Leaf & {channelName: string};
    hashtag: Leaf & {hashtag: string};
    /** Words that mention the current user. */
    mentionHighlight: Container;
    softBreak: Leaf;
    hardBreak: Leaf;
    editedIndicator: Leaf & {isInParagraph: boolean};
}

export type NodeType = keyof Nodes;
export type NodeOf<T extends NodeType> = {type: T} & Nodes[T];
export type MarkdownNode = {[T in NodeType]: NodeOf<T>}[NodeType];
export type MarkdownContainer = Extract<MarkdownNode, Container>;
