import {useState} from 'react';
import {FileIcon} from '@/components/files/file_icon';
import {getPictureSource, getThumbnailSource} from '@/components/files/picture_sources';
import {RetryingImage} from '@/components/images/retrying_image';
import type {AnyFile} from '@/model/files/files';
import {calculateDimensions} from '@/model/files/images';
import {useSelector} from '@/store/react';
import {getDimensions} from '@/store/selectors/device';
import styles from './gallery.module.css';

/** A picture, as large as the window lets it be. It takes its room before it loads. */
export function PicturePage({file}: {file: AnyFile}) {
    const {id, name, width, height} = file;
    const {deviceWidth, deviceHeight} = useSelector(getDimensions);
    const [state, setState] = useState<'coming' | 'there' | 'broken'>('coming');
    const thumbnail = state === 'coming' && getThumbnailSource(file);
    return (
        <span
            id={`gallery-${id}`}
            className={styles.picture}
            style={calculateDimensions(height, width, deviceWidth, deviceHeight)}
        >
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
