/*
 * Shows a markdown text as React elements. The text is parsed to a tree, or the tree comes from a
 * cache if the same text was parsed before with the same rules and mention keys. The tree is then
 * walked recursively: a renderer is looked up by node type and calls back for the children. What
 * renderers need travels down in one context object, and a renderer that changes it for its
 * children passes a copy. Cached trees are shared between components, so later steps must copy
 * nodes instead of changing them.
 */
import {createElement, Fragment, memo, type ReactNode, useContext, useMemo} from 'react';
import {weakMapMemoize} from 'reselect';
import {EmojiView} from '@/components/emoji_view';
import {IntlText} from '@/components/text/intl_text';
import {BuildConfig} from '@/config';
import {normalizeLinkText} from '@/model/links';
import type {MentionKey} from '@/model/users/types';
import {Boundary} from '@/navigation/host/boundary';
import {useSelector} from '@/store/react';
import {getMarkdownRules} from '@/store/selectors/config';
import {getAllUserMentionKeys} from '@/store/selectors/users/mention_keys';
import {concatStyles} from '@/styles/class_names';
import {memoize} from '@/utils/memoize';
import {RIGHT_TO_LEFT} from '@/utils/right_to_left';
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
import {isolatePhoneNumbers} from './inline/phone_numbers';
import {type Links, useLinks} from './inline/use_links';
import styles from './markdown.module.css';
import {PostId} from './post_id';
import {addEditedIndicator} from './tree/add_edited_indicator';
import {highlightMentions} from './tree/highlight_mentions';
import type {MarkdownNode, NodeOf, NodeType} from './tree/nodes';
import {type ParseOptions, parse} from './tree/parse';
import {pullOutImages} from './tree/pull_out_images';

export interface MarkdownProps
    extends Omit<AtMentionProps, 'mentionName' | 'isOwn'>,
        Omit<ChannelLinkProps, 'channelName' | 'postId'> {
    /**
     * A number is converted with `String` before parsing, so 5 is treated like "5".
     */
    value: string | number;
    /** The class of the outer element. */
    baseTextStyle?: string;
    /** The metadata of the images by URL. Images are not shown without it. */
    imagesMetadata?: ImagesMetadata;
    isEdited?: boolean;
    /** Renders a span instead of a block. */
    isInline?: boolean;
    disableHashtags?: boolean;
    disableAtMentions?: boolean;
    disableChannelLink?: boolean;
    disableGallery?: boolean;
}

/**
 * The props plus what `Content` adds at the root. Siblings get the same object, so a renderer must
 * not assign to it.
 */
interface RenderContext extends MarkdownProps {
    postId?: string;
    links: Links;
    /** The number of lists around the node. */
    listLevel: number;
    isInTable: boolean;
    /** Whether the text has Hebrew or Arabic words. */
    isRightToLeft: boolean;
}

/**
 * Only texts directly in the link are normalized; one inside bold text stays as written. The
 * result is a copy, because the node belongs to a cached tree.
 */
const withNormalizedText = (link: NodeOf<'link'>): NodeOf<'link'> => ({
    ...link,
    children: link.children.map(child =>
        child.type === 'text' ? {...child, literal: normalizeLinkText(child.literal)} : child,
    ),
});

/**
 * The mapped type demands a renderer for each node type, so a type added to `Nodes` doesn't
 * compile until it has one here.
 */
const RENDERERS: {[T in NodeType]: (node: NodeOf<T>, context: RenderContext) => ReactNode} = {
    document: renderChildren,
    // In a span, the text comes back without a block element around it, and a plain string can
    // still be joined with its neighbours.
    paragraph(node, context) {
        const text = renderChildren(node, context);
        return context.isInline ? text : <p className={styles.text}>{text}</p>;
    },
    // Level 3 gives "h3". The cast only gives JSX a tag name that it can check.
    heading(node, context) {
        const Heading = `h${node.level}` as 'h1';
        return <Heading>{renderChildren(node, context)}</Heading>;
    },
    blockQuote: (node, context) => (
        <MarkdownBlockQuote continue={node.continue}>{renderChildren(node, context)}</MarkdownBlockQuote>
    ),
    // The outermost list has level 1, as the context starts at 0. Items numbered 98 and 99 give 99
    // as the largest; the 0 keeps a list without items from yielding -Infinity.
    list(node, context) {
        const level = context.listLevel + 1;
        const largest = Math.max(0, ...node.children.map(item => (item.type === 'item' ? item.index : 0)));
        return (
            <MarkdownList ordered={node.ordered} largest={largest} level={level}>
                {renderChildren(node, {...context, listLevel: level})}
            </MarkdownList>
        );
    },
    item: (node, context) => (
        <MarkdownListItem index={node.index} continue={node.continue}>
            {renderChildren(node, context)}
        </MarkdownListItem>
    ),
    // The parser leaves the line break before the closing fence in the literal. Just one is
    // removed, so "a\n\n" keeps an empty line at its end.
    codeBlock: ({literal, language}, {postId}) => (
        <MarkdownCodeBlock content={literal.replace(/\n$/, '')} language={language} postId={postId} />
    ),
    // React escapes the string, so the tags appear as typed and don't become elements.
    htmlBlock: ({literal}) => <p>{literal}</p>,
    thematicBreak: () => <hr />,
    // The table component gets the node itself and calls back for the content of a cell. The
    // changed context reaches everything inside the cell, where images then use their table
    // variant.
    table: (node, context) => (
        <MarkdownTable
            table={node}
            renderCell={cell => renderChildren(cell, {...context, isInTable: true})}
            postId={context.postId}
        />
    ),
    tableRow: renderChildren,
    tableCell: renderChildren,

    text: ({literal}, {isRightToLeft}) => (isRightToLeft ? isolatePhoneNumbers(literal) : literal),
    emph: (node, context) => <em>{renderChildren(node, context)}</em>,
    strong: (node, context) => <strong>{renderChildren(node, context)}</strong>,
    del: (node, context) => <del>{renderChildren(node, context)}</del>,
    code: ({literal}) => <code>{literal}</code>,
    link(node, context) {
        const text = renderChildren(
            BuildConfig.ExperimentalNormalizeMarkdownLinks ? withNormalizedText(node) : node,
            context,
        );
        // A URL shown as its own text is isolated from left to right. Otherwise, its slashes and
        // dots could change places within Hebrew or Arabic text.
        return (
            <MarkdownLink href={node.href} links={context.links}>
                {node.isUrl ? <bdi dir="ltr">{text}</bdi> : text}
            </MarkdownLink>
        );
    },
    // Without metadata the result is undefined, which React renders as nothing.
    image(node, {imagesMetadata, postId, disableGallery, isInTable}) {
        const Image = isInTable ? MarkdownTableImage : MarkdownImage;
        const props = {image: node, postId, disableGallery};
        return imagesMetadata && <Image {...props} imagesMetadata={imagesMetadata} />;
    },
    emoji: ({emojiName, literal}) => <EmojiView emojiName={emojiName} literal={literal} />,
    // When disabled, the mention is a plain string and merges with the text around it. Channel
    // links and hashtags do the same.
    atMention: ({mentionName, isOwn}, context) =>
        context.disableAtMentions ? (
            `@${mentionName}`
        ) : (
            <AtMention
                mentionName={mentionName}
                isOwn={isOwn}
                mentionKeys={context.mentionKeys}
                isSearchResult={context.isSearchResult}
                onPostPress={context.onPostPress}
                disableAtChannelMentionHighlight={context.disableAtChannelMentionHighlight}
            />
        ),
    channelLink: ({channelName}, {disableChannelLink, channelMentions, postId, onChannelLinkPress}) =>
        disableChannelLink ? (
            `~${channelName}`
        ) : (
            <ChannelLink
                channelName={channelName}
                channelMentions={channelMentions}
                postId={postId}
                onChannelLinkPress={onChannelLinkPress}
            />
        ),
    hashtag: ({hashtag}, {disableHashtags, postId}) =>
        disableHashtags ? `#${hashtag}` : <Hashtag hashtag={hashtag} postId={postId} />,
    mentionHighlight: (node, context) => <span className={mentionStyles.own}>{renderChildren(node, context)}</span>,
    // Being a string, the break joins the texts on both sides: "a", "\n" and "b" become "a\nb". It
    // shows as a new line only where the styles preserve white space.
    softBreak: () => '\n',
    hardBreak: () => '\n',
    editedIndicator: ({isInParagraph}) => (
        <span className={styles.edited}>
            {isInParagraph && ' '}
            <IntlText id="post_message_view.edited" />
        </span>
    ),
};

/**
 * TypeScript can't tell that the renderer found by `node.type` accepts this very node, hence the
 * cast. The type of `RENDERERS` ensures that they match.
 */
const render = (node: MarkdownNode, context: RenderContext): ReactNode =>
    (RENDERERS[node.type] as (node: MarkdownNode, context: RenderContext) => ReactNode)(node, context);

/** Puts a text beside other nodes into an element of its own. Otherwise, a link nearby could get the taps on it. */
const wrapText = (node: ReactNode): ReactNode =>
    typeof node === 'string' ? <span className={styles.text}>{node}</span> : node;

/** Joins adjacent texts to a single one, because a long message has thousands of them. */
function renderChildren({children}: {children: MarkdownNode[]}, context: RenderContext): ReactNode {
    const rendered: ReactNode[] = [];
    for (const child of children) {
        const next = render(child, context);
        const last = rendered.at(-1);
        // For "a", "\n", "b" and an `em` element, this leaves two entries: "a\nb" and the element.
        if (typeof next === 'string' && typeof last === 'string') {
            rendered[rendered.length - 1] = last + next;
        } else {
            rendered.push(next);
        }
    }
    // A single child is returned as it is, so that a string can be joined again one level up; no
    // children give undefined. Spreading the children into `createElement` spares them keys, which
    // an array would need.
    return rendered.length > 1 ? createElement(Fragment, null, ...rendered.map(wrapText)) : rendered[0];
}

/** The number of parsed messages to keep, so that switching channels doesn't parse the same messages again. */
const CACHE_SIZE = 300;

/**
 * There is one parser for each pair of rules and mention keys, compared by reference, and each has
 * its own cache of texts. The parser stays the same function while both are unchanged, which
 * `useSelector` and `useMemo` below rely on.
 */
const getParser = weakMapMemoize((rules: ParseOptions, mentionKeys: readonly MentionKey[]) =>
    memoize((text: string) => highlightMentions(pullOutImages(parse(text, rules)), mentionKeys), CACHE_SIZE),
);

/**
 * Covers whole syllables such as "한", but not single letters as in "ㅋㅋ".
 */
const HANGUL = /[\uac00-\ud7a3]/;

/**
 * Separate from `RenderedMarkdown` because an error boundary catches only what its descendants
 * throw. Parsing and rendering therefore have to happen in here.
 */
function Content(props: MarkdownProps) {
    const {value, isEdited = false, isInline = false, baseTextStyle} = props;
    // A caller that passes `mentionKeys` should keep the same array between renders. A new one
    // gets a new parser with an empty cache.
    const parseText = useSelector(state =>
        getParser(getMarkdownRules(state), props.mentionKeys ?? getAllUserMentionKeys(state)),
    );
    // The indicator is added after the cache lookup and to a copy, so an edited and an unedited
    // message with the same text share one cached tree.
    const document = useMemo(() => {
        const parsed = parseText(String(value));
        return isEdited ? addEditedIndicator(parsed) : parsed;
    }, [value, isEdited, parseText]);
    const postId = useContext(PostId);
    const links = useLinks();
    const Element = isInline ? 'span' : 'div';
    // The direction is tested on the whole text, so a node that holds nothing but a phone number
    // is still handled as part of a right-to-left message.
    return (
        <Element className={concatStyles(styles.markdown, HANGUL.test(String(value)) && styles.korean, baseTextStyle)}>
            {render(document, {
                ...props,
                postId,
                links,
                listLevel: 0,
                isInTable: false,
                isRightToLeft: RIGHT_TO_LEFT.test(String(value)),
            })}
        </Element>
    );
}

/** Renders a text with markdown, or the plain text if that fails. */
export const RenderedMarkdown = memo(function RenderedMarkdown(props: MarkdownProps) {
    const {value, baseTextStyle} = props;
    // The key gives a changed text a new boundary, so that the failure of an earlier text doesn't
    // stick. It also means that state inside the content is lost when the text changes.
    return (
        <Boundary key={value} fallback={<span className={concatStyles(styles.plain, baseTextStyle)}>{value}</span>}>
            <Content {...props} />
        </Boundary>
    );
});
