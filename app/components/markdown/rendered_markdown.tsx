import {createElement, Fragment, memo, type ReactNode, useMemo, useState} from 'react';
import {useSelector} from 'react-redux';
import {EmojiView} from '@/components/emoji_view';
import {getAutolinkedUrlSchemes, getConfig} from '@/store/selectors/config';
import {concatStyles, createStyleSheet} from '@/styles/style_sheet';
import {AtMention, type AtMentionProps} from './at_mention';
import {MarkdownBlockQuote} from './block_quote';
import {ChannelLink, type ChannelLinkProps} from './channel_link';
import {MarkdownCodeBlock} from './code_block';
import {addEditedIndicator, EditedIndicator} from './edited_indicator';
import {Hashtag} from './hashtag';
import {MarkdownList, MarkdownListItem} from './list';
import {MarkdownLink} from './markdown_link';
import {parse} from './parse';
import type {MarkdownNode, NodeOf, NodeType} from './tree';

type ClassNames = Partial<Record<string, string>>;

export interface MarkdownProps
    extends Omit<AtMentionProps, 'mentionName' | 'mentionStyle'>,
        Omit<ChannelLinkProps, 'channelName' | 'linkStyle'> {
    value: string | number;
    /** The class of all of it. */
    baseTextStyle?: string;
    /** Classes by the kind of text, and by the kind of what stands between the texts. */
    textStyles?: ClassNames;
    blockStyles?: ClassNames;
    /** What is known of the images, by their addresses. Without it, none is shown. */
    imagesMetadata?: Record<string, object>;
    isEdited?: boolean;
    disableHashtags?: boolean;
    disableAtMentions?: boolean;
    disableChannelLink?: boolean;
}

interface Drawing extends MarkdownProps {
    textStyles: ClassNames;
    blockStyles: ClassNames;
    /** How many lists the node lies in, and whether the innermost one is numbered. */
    listLevel: number;
    isOrdered: boolean;
}

const styles = createStyleSheet({
    markdown: {
        overflowWrap: 'anywhere',
        '& > * + :is(ul, ol, blockquote)': {marginTop: 6},
        '& > * + :is(h1, h2, h3, h4, h5, h6)': {marginTop: 14},
    },
    html: {whiteSpace: 'pre-wrap'},
});

const RENDERERS: {[T in NodeType]: (node: NodeOf<T>, drawing: Drawing) => ReactNode} = {
    document: drawChildren,
    paragraph: (node, drawing) => (
        <p className={concatStyles(!node.first && drawing.blockStyles.adjacentParagraph)}>
            {drawChildren(node, drawing)}
        </p>
    ),
    heading(node, drawing) {
        const Heading = `h${node.level}` as 'h1';
        const {textStyles, blockStyles} = drawing;
        const name = `heading${node.level}`;
        return (
            <Heading className={concatStyles(textStyles[name], textStyles[`${name}Text`], blockStyles[name])}>
                {drawChildren(node, drawing)}
            </Heading>
        );
    },
    blockQuote: (node, drawing) => (
        <MarkdownBlockQuote iconStyle={drawing.blockStyles.quoteBlockIcon}>
            {drawChildren(node, drawing)}
        </MarkdownBlockQuote>
    ),
    list: (node, drawing) => (
        <MarkdownList ordered={node.ordered} start={node.start} count={node.children.length}>
            {drawChildren(node, {...drawing, listLevel: drawing.listLevel + 1, isOrdered: node.ordered})}
        </MarkdownList>
    ),
    item: (node, drawing) => (
        <MarkdownListItem ordered={drawing.isOrdered} index={node.index} level={drawing.listLevel}>
            {drawChildren(node, drawing)}
        </MarkdownListItem>
    ),
    codeBlock: ({literal, language}, {textStyles}) => (
        <MarkdownCodeBlock content={literal.replace(/\n$/, '')} language={language} textStyle={textStyles.codeBlock} />
    ),
    htmlBlock: ({literal}) => <div className={styles.html}>{literal}</div>,
    thematicBreak: (_node, {blockStyles}) => <hr className={blockStyles.horizontalRule} />,

    text: ({literal}) => literal,
    emph: (node, drawing) => <em className={drawing.textStyles.emph}>{drawChildren(node, drawing)}</em>,
    strong: (node, drawing) => <strong className={drawing.textStyles.strong}>{drawChildren(node, drawing)}</strong>,
    del: (node, drawing) => <del className={drawing.textStyles.del}>{drawChildren(node, drawing)}</del>,
    code: ({literal}, {textStyles}) => <code className={textStyles.code}>{literal}</code>,
    link: (node, drawing) => (
        <MarkdownLink href={node.href} className={drawing.textStyles.link}>
            {drawChildren(node, drawing)}
        </MarkdownLink>
    ),
    image: (node, drawing) =>
        drawing.imagesMetadata && (
            <MarkdownLink href={node.src} className={drawing.textStyles.link}>
                {node.children.length ? drawChildren(node, drawing) : node.src}
            </MarkdownLink>
        ),
    emoji: ({emojiName, literal}) => <EmojiView emojiName={emojiName} literal={literal} />,
    atMention: ({mentionName}, {disableAtMentions, textStyles, ...drawing}) =>
        disableAtMentions ? (
            `@${mentionName}`
        ) : (
            <AtMention
                mentionName={mentionName}
                mentionStyle={textStyles.mention}
                mentionKeys={drawing.mentionKeys}
                isSearchResult={drawing.isSearchResult}
                onPostPress={drawing.onPostPress}
                disableAtChannelMentionHighlight={drawing.disableAtChannelMentionHighlight}
            />
        ),
    channelLink: ({channelName}, {disableChannelLink, textStyles, channelMentions, onChannelLinkPress}) =>
        disableChannelLink ? (
            `~${channelName}`
        ) : (
            <ChannelLink
                channelName={channelName}
                channelMentions={channelMentions}
                linkStyle={textStyles.link}
                onChannelLinkPress={onChannelLinkPress}
            />
        ),
    hashtag: ({hashtag}, {disableHashtags, textStyles}) =>
        disableHashtags ? `#${hashtag}` : <Hashtag hashtag={hashtag} linkStyle={textStyles.link} />,
    softBreak: () => <br />,
    hardBreak: () => <br />,
    editedIndicator: ({isInParagraph}) => <EditedIndicator isInParagraph={isInParagraph} />,
};

const draw = (node: MarkdownNode, drawing: Drawing): ReactNode =>
    (RENDERERS[node.type] as (node: MarkdownNode, drawing: Drawing) => ReactNode)(node, drawing);

function drawChildren({children}: {children: MarkdownNode[]}, drawing: Drawing): ReactNode {
    return createElement(Fragment, null, ...children.map(child => draw(child, drawing)));
}

const NO_CLASSES: ClassNames = {};
const DEFAULT_HASHTAG_LENGTH = 3;

export const RenderedMarkdown = memo(function RenderedMarkdown(props: MarkdownProps) {
    const {value, baseTextStyle, textStyles = NO_CLASSES, blockStyles = NO_CLASSES, isEdited = false} = props;
    const autolinkedUrlSchemes = useSelector(getAutolinkedUrlSchemes);
    const {MinimumHashtagLength} = useSelector(getConfig);
    const [minimumHashtagLength] = useState(() => Number(MinimumHashtagLength || DEFAULT_HASHTAG_LENGTH));
    const document = useMemo(() => {
        const tree = parse(String(value), {autolinkedUrlSchemes, minimumHashtagLength});
        if (isEdited) {
            addEditedIndicator(tree);
        }
        return tree;
    }, [value, isEdited, autolinkedUrlSchemes, minimumHashtagLength]);
    return (
        <div className={concatStyles(styles.markdown, baseTextStyle)}>
            {draw(document, {...props, textStyles, blockStyles, listLevel: 0, isOrdered: false})}
        </div>
    );
});
