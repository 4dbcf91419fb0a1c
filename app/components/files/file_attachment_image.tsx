import {windowSize} from '@platform/device';
import type {CSSProperties} from 'react';
import {Client4} from '@/client/client4';
import {ProgressiveImage} from '@/components/images/progressive_image';
import {useBrokenImage} from '@/hooks/use_broken_image';
import type {AnyFile} from '@/model/files/files';
import {calculateDimensions} from '@/model/files/images';
import {concatStyles} from '@/styles/class_names';
import styles from './file_attachment_image.module.css';
import {FileIcon} from './file_icon';
import {getThumbnailSource} from './picture_sources';

interface Props {
    /** One of the server's, or one of this device with a `localPath`. */
    file: AnyFile;
    /** The picture itself waits for that; until then there is a small one in its place. */
    inViewPort?: boolean;
    /** It stands alone, in its own shape. Others are squares that fill their place. */
    isSingleImage?: boolean;
    /** How wide a single one may be. */
    wrapperWidth?: number;
}

const SMALL = 48;

/** How much of the window's longer side a single picture may take. */
const TALLEST = 0.45;

/** Of a small image nothing is cut off, and it isn't blown up. */
const isSmall = ({width, height}: AnyFile): boolean => [width, height].some(side => side && side <= SMALL);

function fitInto(width: number, file: AnyFile): CSSProperties {
    const window = windowSize();
    const size = calculateDimensions(file.height, file.width, width, TALLEST * Math.max(window.width, window.height));
    return {width: size.width, aspectRatio: `${size.width} / ${size.height}`};
}

/** A picture among the files of a message. It takes its room before it loads. */
export function FileAttachmentImage({file, inViewPort, isSingleImage = false, wrapperWidth = 300}: Props) {
    const [broken, setBroken] = useBrokenImage();
    const {id = '', localPath, width, height} = file;
    const small = isSmall(file);
    const shape = concatStyles(styles.picture, isSingleImage && small ? styles.low : !isSingleImage && styles.square);
    const room = isSingleImage && !small ? fitInto(wrapperWidth, file) : undefined;
    if (broken !== undefined) {
        return (
            <span className={concatStyles(shape, styles.broken)} style={room}>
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
            className={small ? styles.small : shape}
            style={small ? {width, aspectRatio: `${width} / ${height}`} : room}
            onError={() => setBroken(id)}
        />
    );
    return small ? <span className={shape}>{image}</span> : image;
}
