import {type CSSProperties, type ReactNode, useState} from 'react';
import {concatStyles} from '@/styles/class_names';
import styles from './progressive_image.module.css';
import {RetryingImage} from './retrying_image';

interface Props {
    /** The full image has the element id "image-" followed by this. The gallery animates from that element. */
    id: string;
    alt?: string;
    imageUri?: string;
    /** A small preview. */
    thumbnailUri?: string;
    inViewPort?: boolean;
    /** A local image. */
    defaultSource?: string;
    /** Shows `imageUri` at once, behind the children. The other sources are ignored. */
    isBackgroundImage?: boolean;
    resizeMode?: 'contain' | 'cover';
    /** Called when all retries have failed. The caller has to show something else. */
    onError?: () => void;
    className?: string;
    style?: CSSProperties;
    /** Shown on top of a background image or a `defaultSource`, and left out otherwise. */
    children?: ReactNode;
}

/**
 * An image that fades in over its preview when it is loaded. With a `thumbnailUri`, it loads only when `inViewPort` is
 * true. A `defaultSource` replaces both and is shown at once.
 */
export function ProgressiveImage({
    id,
    alt,
    imageUri,
    thumbnailUri,
    inViewPort = false,
    defaultSource,
    isBackgroundImage = false,
    resizeMode = isBackgroundImage ? 'cover' : 'contain',
    onError,
    className,
    style,
    children,
}: Props) {
    const [isLoaded, setLoaded] = useState(false);

    const image = {id: `image-${id}`, alt, onError};
    const picture = concatStyles(styles.picture, styles[resizeMode]);
    const readySource = isBackgroundImage ? imageUri : defaultSource;
    if (readySource) {
        return (
            <span className={concatStyles(styles.container, className)} style={style}>
                {/* With "async", Chromium leaves out some of ten large photos. */}
                <RetryingImage {...image} src={readySource} decoding="auto" className={picture} />
                {children}
            </span>
        );
    }

    const covered = isLoaded && styles.covered;
    return (
        <span
            className={concatStyles(styles.container, styles.loading, isLoaded && styles.loaded, className)}
            style={style}
        >
            {thumbnailUri ? (
                <RetryingImage
                    src={thumbnailUri}
                    className={concatStyles(picture, styles.thumbnail, covered)}
                    data-testid="progressive_image.miniPreview"
                />
            ) : (
                <span
                    className={concatStyles(styles.picture, styles.placeholder, covered)}
                    data-testid="progressive_image.thumbnail"
                />
            )}
            {(!thumbnailUri || inViewPort) && (
                <RetryingImage
                    {...image}
                    src={imageUri}
                    onLoad={() => setLoaded(true)}
                    className={concatStyles(picture, styles.image, isLoaded && styles.shown)}
                    data-testid="progressive_image.highResImage"
                />
            )}
        </span>
    );
}
