import type {CSSProperties} from 'react';
import {Client4} from '@/client/client4';
import {ProgressiveImage} from '@/components/images/progressive_image';
import {useBrokenImage} from '@/hooks/use_broken_image';
import type {AnyFile} from '@/model/files/files';
import {calculateDimensions} from '@/model/files/images';
import {useSelector} from '@/store/react';
import {getDimensions} from '@/store/selectors/device';
import {concatStyles} from '@/styles/class_names';
import styles from './file_attachment_image.module.css';
import {FileIcon} from './file_icon';
import {getThumbnailSource} from './picture_sources';

interface Props {
    /** A file of the server, or one of this device with a `localPath`. */
    file: AnyFile;
    /** Whether the post was in view. */
    inViewPort?: boolean;
    /**
     * Whether the post has no other files. Such an image keeps its aspect ratio, others are cropped to squares unless
     * they are small.
     */
    isSingleImage?: boolean;
    /** The maximum width if `isSingleImage` is true. */
    wrapperWidth?: number;
}

const SMALL_SIZE_PX = 48;

/** The maximum height of a single image, as a share of the longer side of the window. */
const MAX_HEIGHT_SHARE = 0.45;

/** Small images are neither cropped nor enlarged. */
const isSmall = ({width, height}: AnyFile): boolean => [width, height].some(side => side && side <= SMALL_SIZE_PX);

function getSizeStyle(file: AnyFile, maxWidth: number, maxHeight: number): CSSProperties {
    const size = calculateDimensions(file.height, file.width, maxWidth, maxHeight);
    return {width: size.width, aspectRatio: `${size.width} / ${size.height}`};
}

/**
 * An image among the files of a post, or an icon if it can't be loaded. The space for it is reserved, and only its
 * thumbnail loads until `inViewPort` is true.
 */
export function FileAttachmentImage({file, inViewPort, isSingleImage = false, wrapperWidth = 300}: Props) {
    const [broken, setBroken] = useBrokenImage();
    // Unlike the current size of the window, the stored one does not shrink while the on-screen keyboard is open.
    const {deviceWidth, deviceHeight} = useSelector(getDimensions);
    const maxHeight = MAX_HEIGHT_SHARE * Math.max(deviceWidth, deviceHeight);
    const {id = '', localPath, width, height} = file;
    const small = isSmall(file);
    const frameClass = concatStyles(
        styles.picture,
        isSingleImage && small ? styles.singleSmall : !isSingleImage && styles.square,
    );
    const sizeStyle = isSingleImage && !small ? getSizeStyle(file, wrapperWidth, maxHeight) : undefined;
    if (broken !== undefined) {
        return (
            <span className={concatStyles(frameClass, styles.broken)} style={sizeStyle}>
                <FileIcon failed />
            </span>
        );
    }
    const image = (
        <ProgressiveImage
            id={id}
            defaultSource={localPath}
            thumbnailUri={getThumbnailSource(file)}
            imageUri={Client4.getFilePreviewUrl(id)}
            inViewPort={inViewPort}
            resizeMode={small ? 'contain' : 'cover'}
            className={small ? styles.small : frameClass}
            style={small ? {width, aspectRatio: `${width} / ${height}`} : sizeStyle}
            onError={() => setBroken(id)}
        />
    );
    return small ? <span className={frameClass}>{image}</span> : image;
}
