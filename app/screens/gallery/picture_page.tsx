import {type CSSProperties, useState} from 'react';
import {FileIcon} from '@/components/files/file_icon';
import {getPictureSource, getThumbnailSource} from '@/components/files/picture_sources';
import {RetryingImage} from '@/components/images/retrying_image';
import {useBrokenImage} from '@/hooks/use_broken_image';
import {type AnyFile, getMimeType} from '@/model/files/files';
import {concatStyles} from '@/styles/class_names';
import styles from './gallery.module.css';

/** The size of the picture, reduced to fit the page. */
const sizeOf = ({width, height}: AnyFile): CSSProperties | undefined =>
    width && height
        ? {width: `min(${width}px, 100cqw, ${(100 * width) / height}cqh)`, height: 'auto', aspectRatio: width / height}
        : undefined;

/** A picture, with its thumbnail until it is loaded. If its size is known, its space is reserved from the start. */
export function PicturePage({file}: {file: AnyFile}) {
    const {id, name} = file;
    const [isLoaded, setLoaded] = useState(false);
    const [broken, setBroken] = useBrokenImage();
    const source = getPictureSource(file);
    const size = sizeOf(file);
    // Diagrams and logos often have a transparent background. Of the common formats, only JPEG has none.
    const mayBeTransparent = isLoaded && size && getMimeType(file) !== 'image/jpeg';
    const thumbnail = !isLoaded && !broken && getThumbnailSource(file);
    return (
        <span
            id={`gallery-${id}`}
            className={concatStyles(styles.picture, mayBeTransparent && styles.transparent)}
            style={size}
        >
            {thumbnail && <img src={thumbnail} alt="" draggable={false} />}
            {broken ? (
                <FileIcon failed size={120} />
            ) : (
                <RetryingImage
                    src={source}
                    alt={name}
                    // Avoids a gap after the same picture in the post.
                    decoding="sync"
                    draggable={false}
                    onLoad={() => setLoaded(true)}
                    onError={() => setBroken(source)}
                />
            )}
        </span>
    );
}
