import {type CSSProperties, useState} from 'react';
import {FileIcon} from '@/components/files/file_icon';
import {getPictureSource, getThumbnailSource} from '@/components/files/picture_sources';
import {RetryingImage} from '@/components/images/retrying_image';
import type {AnyFile} from '@/model/files/files';
import styles from './gallery.module.css';

/** As large as the picture is, or as its page allows. */
const sizeOf = ({width, height}: AnyFile): CSSProperties | undefined =>
    width && height
        ? {width: `min(${width}px, 100cqw, ${(100 * width) / height}cqh)`, height: 'auto', aspectRatio: width / height}
        : undefined;

/** A picture, which takes its room before it loads. */
export function PicturePage({file}: {file: AnyFile}) {
    const {id, name} = file;
    const [state, setState] = useState<'coming' | 'there' | 'broken'>('coming');
    const thumbnail = state === 'coming' && getThumbnailSource(file);
    return (
        <span id={`gallery-${id}`} className={styles.picture} style={sizeOf(file)}>
            {thumbnail && <img src={thumbnail} alt="" draggable={false} />}
            {state === 'broken' ? (
                <FileIcon failed size={120} />
            ) : (
                <RetryingImage
                    src={getPictureSource(file)}
                    alt={name}
                    // It takes over from the same picture in the post, without a gap.
                    decoding="sync"
                    draggable={false}
                    onLoad={() => setState('there')}
                    onError={() => setState('broken')}
                />
            )}
        </span>
    );
}
