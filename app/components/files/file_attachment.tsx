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
    /** From 0 to 1, while it is being fetched. */
    progress?: number;
    onPress: () => void;
}

/** A file that is no picture, by its name. */
export const FileAttachment = ({file, progress, onPress}: Props) => {
    const {name = '', size = 0} = file;
    return (
        <Row
            className={`card ${styles.file}`}
            leading={
                <span className={styles.icon}>
                    <FileIcon file={file} />
                    {progress !== undefined && <ProgressBar progress={Math.max(progress, LEAST)} label={name} />}
                </span>
            }
            title={name.trim()}
            description={getFormattedFileSize({size})}
            onPress={onPress}
        />
    );
};

/** Something is to be seen as soon as it begins. */
const LEAST = 0.1;

/** A file that the device can show. A tap fetches and opens it; another one, while it comes, stops that. */
export function DocumentFile({file}: Pick<Props, 'file'>) {
    const dispatch = useDispatch();
    const progress = useSyncExternalStore(documentDownloads.subscribe, () =>
        documentDownloads.getProgress(file.id ?? ''),
    );
    return <FileAttachment file={file} progress={progress} onPress={() => dispatch(openDocument(file))} />;
}
