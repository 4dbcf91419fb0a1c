/*
 * Draws a card for a linked page from data that is already in the store or in the post.
 * `LinkPreview` decides whether anything shows and which metadata counts, then hands that metadata
 * to `PagePicture`, which picks one image from it. The picture depends on the image sizes in the
 * post, so a card can appear with its text alone.
 */
import {openLink} from '@/alerts/open_link';
import {LinkedImage} from '@/components/images/linked_image';
import {TextLink} from '@/components/markdown/inline/text_link';
import {useViewPortWidth} from '@/hooks/device_layout';
import {pickPreviewImage, readLinkPreview} from '@/model/posts/link_preview';
import type {LinkMetadata, PostRecord} from '@/model/posts/types';
import {Preferences} from '@/model/settings/preferences';
import {useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import {getOpenGraphMetadataForUrl} from '@/store/selectors/posts/posts';
import {getBool} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import {concatStyles} from '@/styles/class_names';
import styles from './embeds.module.css';
import type {EmbedProps} from './post_embed';

const PREFERRED_HEIGHT_PX = 150;

function PagePicture({post, data}: {post: PostRecord; data: LinkMetadata}) {
    const preferredSize = {width: useViewPortWidth(), height: PREFERRED_HEIGHT_PX};
    const images = post.metadata?.images;
    // Without image metadata in the post this is undefined, and the card has no picture. `box` is
    // passed below only if the chosen picture has no width.
    const picture = images && pickPreviewImage(data.images, preferredSize, images);
    return (
        picture && (
            <LinkedImage
                uri={picture.uri}
                size={picture}
                box={picture.width ? undefined : preferredSize}
                metadata={images[picture.uri]}
                postId={post.id}
            />
        )
    );
}

/**
 * The server's setting is the string 'true', so an unset value counts as off and the user's
 * preference is then not read.
 */
const arePreviewsEnabled = (state: GlobalState) =>
    getConfig(state).EnableLinkPreviews === 'true' &&
    getBool(state, Preferences.CATEGORY_DISPLAY_SETTINGS, 'link_previews', true);

/**
 * The title, description and image of a linked page, from its Open Graph metadata. A press on the title opens the page.
 * Hidden without metadata, or if the server, the user or the post disables previews.
 */
export function LinkPreview({post, link}: EmbedProps) {
    // The hook stands first in the condition so that it runs on every render; behind `&&` it would
    // be skipped for some posts.
    const isVisible = useSelector(arePreviewsEnabled) && post.props?.remove_link_preview !== 'true';
    const stored = useSelector(state => getOpenGraphMetadataForUrl(state, post.id, link));
    // The store wins over the post. In the post, both type and URL must match, since its embeds
    // can belong to other links.
    const data = stored ?? post.metadata?.embeds?.find(embed => embed.type === 'opengraph' && embed.url === link)?.data;
    if (!isVisible || !data) {
        return null;
    }
    const {siteName, title, description} = readLinkPreview(data, link);
    return (
        <section className={concatStyles('card', styles.preview)}>
            {siteName && <small className="line">{siteName}</small>}
            <h3 className={styles.pageTitle}>
                <TextLink href={link} onPress={() => openLink(link)}>
                    {title}
                </TextLink>
            </h3>
            {description && <p className={styles.description}>{description}</p>}
            <PagePicture post={post} data={data} />
        </section>
    );
}
