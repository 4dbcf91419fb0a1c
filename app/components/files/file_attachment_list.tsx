import {useMemo, useState} from 'react';
import {Client4} from '@/client/client4';
import {useViewPortWidth} from '@/hooks/device_layout';
import {isDocument} from '@/model/files/files';
import {splitForGallery} from '@/model/files/gallery';
import {openGalleryAtIndex} from '@/navigation/open/open_gallery';
import {useSelector} from '@/store/react';
import {makeGetFilesForPost} from '@/store/selectors/files';
import {concatStyles} from '@/styles/class_names';
import {DocumentFile, FileAttachment} from './file_attachment';
import {FileAttachmentImage} from './file_attachment_image';
import styles from './file_attachment_list.module.css';
import {useCameIntoView} from './use_came_into_view';

interface Props {
    postId: string;
    /** The post could not be sent. */
    failed?: boolean;
    /** Whether the post is a reply that is shown outside of its thread, which is indented. */
    isReplyPost: boolean;
}

const MAX_IMAGES = 4;

/**
 * The files of a post: up to four images side by side, then a row for each other file. A tap opens the gallery, or
 * downloads and opens a document. Images stay thumbnails until the list around them reports the post as visible.
 */
export function FileAttachmentList({postId, failed = false, isReplyPost}: Props) {
    const [getFiles] = useState(makeGetFilesForPost);
    const files = useSelector(state => getFiles(state, postId));
    const {images, others} = useMemo(() => splitForGallery(files, Client4), [files]);
    const width = useViewPortWidth(isReplyPost);
    const inViewPort = useCameIntoView(postId);

    const open = (index: number) => openGalleryAtIndex(index, [...images, ...others]);
    const hidden = images.length - MAX_IMAGES;
    return (
        <div className={concatStyles(styles.files, failed && styles.failed)}>
            {images.length > 0 && (
                <div className={styles.images} style={{maxWidth: width}}>
                    {images.slice(0, MAX_IMAGES).map((file, index) => (
                        <button
                            key={file.id}
                            type="button"
                            className={styles.image}
                            aria-label={file.name}
                            onClick={() => open(index)}
                        >
                            <FileAttachmentImage
                                file={file}
                                inViewPort={inViewPort}
                                isSingleImage={files.length === 1}
                                wrapperWidth={width}
                            />
                            {hidden > 0 && index === MAX_IMAGES - 1 && <span className={styles.more}>+{hidden}</span>}
                        </button>
                    ))}
                </div>
            )}
            {others.map((file, index) =>
                isDocument(file) ? (
                    <DocumentFile key={file.id} file={file} />
                ) : (
                    <FileAttachment key={file.id} file={file} onPress={() => open(images.length + index)} />
                ),
            )}
        </div>
    );
}
