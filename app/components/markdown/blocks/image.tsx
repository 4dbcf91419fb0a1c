import {LinkedImage} from '@/components/images/linked_image';
import {useViewPortWidth} from '@/hooks/device_layout';
import {useText} from '@/i18n/use_text';
import {getMarkdownImageSize, type Size} from '@/model/files/images';
import type {PostImage} from '@/model/posts/types';
import {offerCopy} from '@/navigation/open/copy_menu';
import {RuntimeState} from '@/runtime_state';
import type {NodeOf} from '../tree/nodes';

/** The sizes of the images in a message, by URL. */
export type ImagesMetadata = Record<string, PostImage | null>;

interface Props {
    image: NodeOf<'image'>;
    imagesMetadata: ImagesMetadata;
    postId?: string;
    disableGallery?: boolean;
}

const getImageUrl = (source: string) =>
    source.startsWith('/') ? `${RuntimeState.currentServerUrl ?? ''}${source}` : source;

/** Returns the image's metadata. Servers may list it under another URL than the one in the message. */
const getMetadata = (source: string, images: ImagesMetadata) => images[source] ?? Object.values(images)[0];

const getAltText = ({children}: NodeOf<'image'>) =>
    children.map(node => (node.type === 'text' ? node.literal : '')).join('');

/**
 * An image of a message, perhaps inside a link. A tap opens the gallery. If the image is broken or `disableGallery` is
 * set, a tap opens the link. A long press offers to copy the URL of the link, or of the image without a link.
 */
export function MarkdownImage({image, imagesMetadata, postId, disableGallery}: Props) {
    const text = useText();
    const {src, size, linkDestination} = image;
    const metadata = getMetadata(src, imagesMetadata);
    // Measuring the page instead would lay out a half-rendered list, which then loses its place.
    const viewPortWidth = useViewPortWidth();
    return (
        <LinkedImage
            uri={getImageUrl(src)}
            metadata={metadata}
            size={getMarkdownImageSize(size, metadata, viewPortWidth)}
            postId={postId}
            alt={getAltText(image)}
            link={linkDestination}
            disableGallery={disableGallery}
            onLongPress={() => offerCopy(text, 'mobile.markdown.link.copy_url', linkDestination ?? src)}
        />
    );
}

const CELL_SIZE: Size = {width: 100, height: 100};

/** A small image in a table cell. A tap opens the gallery; the link around the image is ignored. */
export const MarkdownTableImage = ({image, imagesMetadata, postId, disableGallery}: Props) => (
    <LinkedImage
        uri={getImageUrl(image.src)}
        metadata={getMetadata(image.src, imagesMetadata)}
        box={CELL_SIZE}
        postId={postId}
        alt={getAltText(image)}
        disableGallery={disableGallery}
    />
);
