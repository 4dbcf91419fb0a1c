/*
 * Draws one attachment as a card in a fixed order: thumbnail, author, title, text, fields, footer,
 * actions and image, with empty parts left out. Markdown parts receive the post's image metadata,
 * which also decides whether the large image appears. The thumbnail and the icons go through
 * `Picture`, which needs no metadata but checks the address and remembers a failed one. The post's
 * id travels along to the large image, the actions and the collapsible text.
 */
import {openLink} from '@/alerts/open_link';
import {LinkedImage} from '@/components/images/linked_image';
import {TextLink} from '@/components/markdown/inline/text_link';
import {RenderedMarkdown} from '@/components/markdown/rendered_markdown';
import {Collapsible} from '@/components/post/collapsible';
import {useBrokenImage} from '@/hooks/use_broken_image';
import {isValidUrl} from '@/model/links';
import {type AttachmentFieldRecord, groupFieldsIntoRows, type MessageAttachmentRecord} from '@/model/posts/attachments';
import type {PostMetadata} from '@/model/posts/types';
import {Types} from '@/utils/empty_function';
import {AttachmentActions} from './attachment_actions';
import {EmbedCard, EmbedTitle} from './embed_card';
import styles from './embeds.module.css';
import {getCardColor} from './status_colors';

interface Props {
    attachment: MessageAttachmentRecord;
    metadata?: PostMetadata;
    postId: string;
}

/**
 * Takes a plain string as its label, so Markdown in an author's name or a linked title is not
 * rendered here.
 */
const ExternalLink = ({href, children}: {href: string; children: string}) => (
    <TextLink href={href} onPress={() => openLink(href)}>
        {children}
    </TextLink>
);

/** An image that disappears if it can't be loaded. */
function Picture({uri, className}: {uri: string; className?: string}) {
    // Holds the address that failed instead of a flag. If a.png fails and the attachment then
    // changes to b.png, the two differ and b.png gets its own attempt.
    const [broken, setBroken] = useBrokenImage();
    return (
        isValidUrl(uri) &&
        uri !== broken && <img className={className} src={uri} alt="" onError={() => setBroken(uri)} />
    );
}

/**
 * Falls back to a shared empty object, so a post without metadata passes the same reference on
 * each render instead of a new one.
 */
const AttachmentText = ({value, metadata}: {value: string; metadata?: PostMetadata}) => (
    <RenderedMarkdown value={value} imagesMetadata={metadata?.images ?? Types.EMTPY_OBJECT} disableGallery />
);

/**
 * A field without a title renders its value alone. `isAlone` widens a field that has no neighbour
 * in its row.
 */
const AttachmentField = ({
    title,
    value,
    isAlone,
    metadata,
}: AttachmentFieldRecord & {isAlone: boolean; metadata?: PostMetadata}) => (
    <div className={isAlone ? styles.wide : undefined}>
        {title && <dt>{title}</dt>}
        <dd>
            <AttachmentText value={value} metadata={metadata} />
        </dd>
    </div>
);

/**
 * The rows are flattened because the list has no row elements; all that remains of them is whether
 * a field stood alone. Rows [A, B] and [C] become A and B with `isAlone` false and C with true,
 * under the keys 0, 1 and 2.
 */
const AttachmentFields = ({fields, metadata}: {fields: readonly AttachmentFieldRecord[]; metadata?: PostMetadata}) => (
    <dl dir="auto" className={styles.fields}>
        {groupFieldsIntoRows(fields)
            .flatMap(row => row.map(field => ({...field, isAlone: row.length === 1})))
            .map((field, index) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: fields have no unique id.
                <AttachmentField key={index} {...field} metadata={metadata} />
            ))}
    </dl>
);

interface AttachmentImageProps {
    imageUrl: string;
    metadata?: PostMetadata;
    postId: string;
}

/** Renders nothing if the server has not sent the size of the image. */
function AttachmentImage({imageUrl, metadata, postId}: AttachmentImageProps) {
    // The lookup needs exactly the address in the attachment as its key; another spelling of the
    // same address finds nothing.
    const image = metadata?.images?.[imageUrl];
    return image && <LinkedImage uri={imageUrl} metadata={image} postId={postId} />;
}

/**
 * An attachment: a card with an optional text above. Leaves out an author without an icon, and an image whose size the
 * server has not sent.
 */
export function MessageAttachment({attachment, metadata, postId}: Props) {
    // `fields` and `actions` must be arrays, as their lengths are read below without a check. The
    // id of the collapsible text joins the post's id and the text, so different texts in one post
    // get different ids, while equal texts share one. The text above the card is not collapsible.
    const {author_name, author_icon, author_link, title, title_link, thumb_url, text, footer, image_url} = attachment;
    return (
        <>
            {attachment.pretext && <AttachmentText value={attachment.pretext} metadata={metadata} />}
            <EmbedCard color={getCardColor(attachment.color)}>
                <Picture uri={thumb_url} className={styles.thumbnail} />
                {author_icon && author_name && (
                    <p className={styles.small}>
                        <Picture uri={author_icon} className={styles.icon} />
                        {author_link ? <ExternalLink href={author_link}>{author_name}</ExternalLink> : author_name}
                    </p>
                )}
                {title && title_link && (
                    <h3 className={styles.title}>
                        <ExternalLink href={title_link}>{title}</ExternalLink>
                    </h3>
                )}
                {title && !title_link && <EmbedTitle value={title} />}
                {text && (
                    <Collapsible id={`${postId} ${text}`} share={0.4}>
                        <AttachmentText value={text} metadata={metadata} />
                    </Collapsible>
                )}
                {attachment.fields.length > 0 && <AttachmentFields fields={attachment.fields} metadata={metadata} />}
                {footer && (
                    <footer className={styles.small}>
                        <Picture uri={attachment.footer_icon} className={styles.icon} />
                        <span className="line">{footer}</span>
                    </footer>
                )}
                {attachment.actions.length > 0 && <AttachmentActions actions={attachment.actions} postId={postId} />}
                <AttachmentImage imageUrl={image_url} metadata={metadata} postId={postId} />
            </EmbedCard>
        </>
    );
}
