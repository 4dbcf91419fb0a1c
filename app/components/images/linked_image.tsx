import {useState} from 'react';
import {openLink} from '@/alerts/open_link';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {FeedbackTouchable} from '@/components/kit/buttons/feedback_touchable';
import {useViewPortWidth} from '@/hooks/device_layout';
import {useBrokenImage} from '@/hooks/use_broken_image';
import {useText} from '@/i18n/use_text';
import {calculateDimensions, IMAGE_MAX_HEIGHT, isGifTooLarge, type Size} from '@/model/files/images';
import {normalizeProtocol} from '@/model/links';
import type {PostImage} from '@/model/posts/types';
import {openGallerWithMockFile} from '@/navigation/open/open_gallery';
import {concatStyles} from '@/styles/class_names';
import {generateId} from '@/utils/generate_id';
import styles from './linked_image.module.css';
import {ProgressiveImage} from './progressive_image';

interface Props {
    /** Undefined while the URL is not known. The space for the image is reserved already. */
    uri?: string;
    /** The size and the format. A GIF that needs too much memory is shown as broken. */
    metadata?: PostImage | null;
    /** The preferred size. By default, the original size. */
    size?: Partial<Size>;
    /** The maximum size. By default, the width of the message list and a fixed height. */
    box?: Size;
    postId?: string;
    alt?: string;
    link?: string;
    disableGallery?: boolean;
    onLongPress?: () => void;
}

/** The least width and height in which a broken image keeps its size. A smaller one grows to show its text. */
const MIN_BROKEN_SIDE_PX = 40;

/**
 * An image of a message that is loaded from a link. Its space is reserved before it loads. A tap opens the gallery, or
 * `link` if the image is broken or the gallery is disabled.
 */
export function LinkedImage({
    uri,
    metadata,
    size = metadata ?? {},
    box,
    postId,
    alt,
    link,
    disableGallery = false,
    onLongPress,
}: Props) {
    const text = useText();
    const [id] = useState(generateId);
    const [broken, setBroken] = useBrokenImage();
    const isBroken = broken !== undefined || isGifTooLarge(metadata);
    const viewPort = {width: useViewPortWidth(), height: IMAGE_MAX_HEIGHT};
    const limit = box ?? viewPort;
    const {width, height} = calculateDimensions(size.height, size.width, limit.width, limit.height);

    const sizeStyle = {width, aspectRatio: `${width} / ${height}`};
    const keepsSize = Math.min(width, height) >= MIN_BROKEN_SIDE_PX;

    // Not the preferred size, in which a picture can be tiny.
    const openGallery = () => uri && openGallerWithMockFile(uri, postId, metadata?.height, metadata?.width, id);
    const openTarget = link ? () => openLink(normalizeProtocol(link)) : undefined;
    return (
        <FeedbackTouchable
            className={styles.picture}
            onPress={isBroken || disableGallery ? openTarget : openGallery}
            onLongPress={onLongPress}
            aria-label={alt || link || text('gallery.open_file')}
        >
            {isBroken ? (
                <span
                    className={concatStyles(styles.image, styles.broken, keepsSize && styles.sized)}
                    style={keepsSize ? sizeStyle : undefined}
                >
                    <OrvicIcon name="file-image-broken-outline-large" />
                    {alt}
                </span>
            ) : (
                <ProgressiveImage
                    id={id}
                    alt={alt}
                    imageUri={uri}
                    className={styles.image}
                    style={sizeStyle}
                    onError={() => setBroken(uri ?? '')}
                />
            )}
        </FeedbackTouchable>
    );
}
