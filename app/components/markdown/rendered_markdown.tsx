import {createElement, Fragment, memo, type ReactNode, useMemo} from 'react';
import {weakMapMemoize} from 'reselect';
import {EmojiView} from '@/components/emoji_view';
import {IntlText} from '@/components/text/intl_text';
import type {MentionKey} from '@/model/users/types';
import {Boundary} from '@/navigation/host/boundary';
import {useSelector} from '@/store/react';
import {getMarkdownRules} from '@/store/selectors/config';
import {getAllUserMentionKeys} from '@/store/selectors/users/groups';
import {concatStyles} from '@/styles/class_names';
import {memoize} from '@/utils/memoize';
import {MarkdownBlockQuote} from './blocks/block_quote';
import {MarkdownCodeBlock} from './blocks/code_block';
import {type ImagesMetadata, MarkdownImage, MarkdownTableImage} from './blocks/image';
import {MarkdownList, MarkdownListItem} from './blocks/list';
import {MarkdownTable} from './blocks/table';
import {AtMention, type AtMentionProps} from './inline/at_mention';
import {ChannelLink, type ChannelLinkProps} from './inline/channel_link';
import {Hashtag} from './inline/hashtag';
import {MarkdownLink} from './inline/markdown_link';
import mentionStyles from './inline/mentions.module.css';
import {type Links, useLinks} from './inline/use_links';
import styles from './markdown.module.css';
import {addEditedIndicator} from './tree/add_edited_indicator';
import {highlightMentions} from './tree/highlight_mentions';
import type {MarkdownNode, NodeOf, NodeType} from './tree/nodes';
import {type ParseOptions, parse} from './tree/parse';
import {pullOutImages} from './tree/pull_out_images';

export interface MarkdownProps
    extends Omit<AtMentionProps, 'mentionName' | 'isOwn'>,
        Omit<ChannelLinkProps, 'channelName'> {
    value: string | number;
    /** The class of all of it. */
    baseTextStyle?: string;
    /** What is known of the images, by their addresses. Without it, none is shown. */
    imagesMetadata?: ImagesMetadata;
    /** The message that the images belong to. */
    postId?: string;
    isEdited?: boolean;
    /** Is a part of a line, and no block. */
    isInline?: boolean;
    disableHashtags?: boolean;
    disableAtMentions?: boolean;
    disableChannelLink?: boolean;
    disableGallery?: boolean;
}

interface Drawing extends MarkdownProps {
    links: Links;
    /** How many lists the node lies in. */
    listLevel: number;
    isInTable: boolean;
}

const numberOf = (node?: MarkdownNode) => (node?.type === 'item' ? node.index : undefined);

const RENDERERS: {[T in NodeType]: (node: NodeOf<T>, drawing: Drawing) => ReactNode} = {
    document: drawChildren,
    paragraph: (node, drawing) =>
        drawing.isInline ? drawChildren(node, drawing) : <p>{drawChildren(node, drawing)}</p>,
    heading(node, drawing) {
        const Heading = `h${node.level}` as 'h1';
        return <Heading>{drawChildren(node, drawing)}</Heading>;
    },
    blockQuote: (node, drawing) => (
        <MarkdownBlockQuote continue={node.continue}>{drawChildren(node, drawing)}</MarkdownBlockQuote>
    ),
    list(node, drawing) {
        const level = drawing.listLevel + 1;
        const [first = 1, last = first] = [node.children.at(0), node.children.at(-1)].map(numberOf);
        return (
            <MarkdownList ordered={node.ordered} start={first} last={last} level={level}>
                {drawChildren(node, {...drawing, listLevel: level})}
            </MarkdownList>
        );
    },
    item: (node, drawing) => (
        <MarkdownListItem continue={node.continue}>{drawChildren(node, drawing)}</MarkdownListItem>
    ),
    codeBlock: ({literal, language}) => <MarkdownCodeBlock content={literal.replace(/\n$/, '')} language={language} />,
    htmlBlock: ({literal}) => <p>{literal}</p>,
    thematicBreak: () => <hr />,
    table: (node, drawing) => (
        <MarkdownTable table={node} drawChildren={cell => drawChildren(cell, {...drawing, isInTable: true})} />
    ),
    tableRow: drawChildren,
    tableCell: drawChildren,

    text: ({literal}) => literal,
    emph: (node, drawing) => <em>{drawChildren(node, drawing)}</em>,
    strong: (node, drawing) => <strong>{drawChildren(node, drawing)}</strong>,
    del: (node, drawing) => <del>{drawChildren(node, drawing)}</del>,
    code: ({literal}) => <code>{literal}</code>,
    link: (node, drawing) => (
        <MarkdownLink href={node.href} links={drawing.links}>
            {drawChildren(node, drawing)}
        </MarkdownLink>
    ),
    image(node, {imagesMetadata, postId, disableGallery, isInTable}) {
        const Image = isInTable ? MarkdownTableImage : MarkdownImage;
        const known = {imagesMetadata, postId, disableGallery};
        return imagesMetadata && <Image image={node} {...known} imagesMetadata={imagesMetadata} />;
    },
    emoji: ({emojiName, literal}) => <EmojiView emojiName={emojiName} literal={literal} />,
    atMention: ({mentionName, isOwn}, drawing) =>
        drawing.disableAtMentions ? (
            `@${mentionName}`
        ) : (
            <AtMention
                mentionName={mentionName}
                isOwn={isOwn}
                mentionKeys={drawing.mentionKeys}
                isSearchResult={drawing.isSearchResult}
                onPostPress={drawing.onPostPress}
                disableAtChannelMentionHighlight={drawing.disableAtChannelMentionHighlight}
            />
        ),
    channelLink: ({channelName}, {disableChannelLink, channelMentions, onChannelLinkPress}) =>
        disableChannelLink ? (
            `~${channelName}`
        ) : (
            <ChannelLink
                channelName={channelName}
                channelMentions={channelMentions}
                onChannelLinkPress={onChannelLinkPress}
            />
        ),
    hashtag: ({hashtag}, {disableHashtags}) => (disableHashtags ? `#${hashtag}` : <Hashtag hashtag={hashtag} />),
    mentionHighlight: (node, drawing) => <span className={mentionStyles.own}>{drawChildren(node, drawing)}</span>,
    softBreak: () => '\n',
    hardBreak: () => '\n',
    editedIndicator: ({isInParagraph}) => (
        <span className={styles.edited}>
            {isInParagraph && ' '}
            <IntlText id="post_message_view.edited" />
        </span>
    ),
};

const draw = (node: MarkdownNode, drawing: Drawing): ReactNode =>
    (RENDERERS[node.type] as (node: MarkdownNode, drawing: Drawing) => ReactNode)(node, drawing);

/** Texts that follow one another are one: a long message has thousands of them. */
function drawChildren({children}: {children: MarkdownNode[]}, drawing: Drawing): ReactNode {
    const drawn: ReactNode[] = [];
    for (const child of children) {
        const next = draw(child, drawing);
        const last = drawn.at(-1);
        if (typeof next === 'string' && typeof last === 'string') {
            drawn[drawn.length - 1] = last + next;
        } else {
            drawn.push(next);
        }
    }
    return drawn.length > 1 ? createElement(Fragment, null, ...drawn) : drawn[0];
}

/** Lists that come and go show the same messages again. */
const KEPT = 300;

const readerFor = weakMapMemoize((rules: ParseOptions, mentionKeys: readonly MentionKey[]) =>
    memoize((text: string) => highlightMentions(pullOutImages(parse(text, rules)), mentionKeys), KEPT),
);

function Content(props: MarkdownProps) {
    const {value, isEdited = false, isInline = false, baseTextStyle} = props;
    const rules = useSelector(getMarkdownRules);
    const mentionKeys = useSelector(state => props.mentionKeys ?? getAllUserMentionKeys(state));
    const document = useMemo(() => {
        const read = readerFor(rules, mentionKeys)(String(value));
        return isEdited ? addEditedIndicator(read) : read;
    }, [value, isEdited, mentionKeys, rules]);
    const links = useLinks();
    const Element = isInline ? 'span' : 'div';
    return (
        <Element className={concatStyles(styles.markdown, baseTextStyle)}>
            {draw(document, {...props, links, listLevel: 0, isInTable: false})}
        </Element>
    );
}

/** A text with markdown. One that can't be drawn stands there as it was written. */
export const RenderedMarkdown = memo(function RenderedMarkdown(props: MarkdownProps) {
    const {value, baseTextStyle} = props;
    return (
        <Boundary key={value} fallback={<span className={concatStyles(styles.plain, baseTextStyle)}>{value}</span>}>
            <Content {...props} />
        </Boundary>
    );
});
