import {useSyncExternalStore} from 'react';
import {documentDownloads, openDocument} from '@/actions/files/open_document';
import {Row} from '@/components/kit/rows/row';
import {type AnyFile, getFormattedFileSize} from '@/model/files/files';
import {useDispatch} from '@/store/react';
import styles from './file_attachment.module.css';
import {FileIcon} from './file_icon';
import {ProgressBar} from './progress_bar';

interface Props {
    file: AnyFile;
    /** The progress of the download from 0 to 1. */
    progress?: number;
    onPress: () => void;
}

/** A file without a preview image, shown with its name and size. */
export const FileAttachment = ({file, progress, onPress}: Props) => {
    const {name = '', size = 0} = file;
    return (
        <Row
            className={`card ${styles.file}`}
            leading={
                <span className={styles.icon}>
                    <FileIcon file={file} />
                    {progress !== undefined && <ProgressBar progress={Math.max(progress, MIN_PROGRESS)} label={name} />}
                </span>
            }
            title={<span className={styles.name}>{name.trim()}</span>}
            description={getFormattedFileSize({size})}
            onPress={onPress}
        />
    );
};

/** The progress bar is visible as soon as the download starts. */
const MIN_PROGRESS = 0.1;

/** A file that the device can open. A tap downloads and opens it, a tap during the download cancels it. */
export function DocumentFile({file}: Pick<Props, 'file'>) {
    const dispatch = useDispatch();
    const progress = useSyncExternalStore(documentDownloads.subscribe, () =>
        documentDownloads.getProgress(file.id ?? ''),
    );
    return <FileAttachment file={file} progress={progress} onPress={() => dispatch(openDocument(file))} />;
}
