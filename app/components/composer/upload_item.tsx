/*
 * Draws one file of a draft and follows its upload through two sources: the flags of the file
 * itself and progress events matched by client ID. The first event does more than move the bar: it
 * causes the local copy to be read again, and it marks the file as one whose completion is
 * announced. The blob URL made from that copy belongs to the item, which revokes it when the path
 * changes or the item goes away. Retrying and removing are dispatched to the store.
 */
import {readFile} from '@platform/file_cache';
import {useEffect, useState} from 'react';
import {handleRemoveFile, retryFileUpload} from '@/actions/uploads/draft_files';
import {FileAttachmentImage} from '@/components/files/file_attachment_image';
import {FileIcon} from '@/components/files/file_icon';
import {ProgressBar} from '@/components/files/progress_bar';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {useText} from '@/i18n/use_text';
import type {DraftFile, DraftTarget} from '@/model/drafts';
import {AppEventEmitter} from '@/model/events';
import {isImage} from '@/model/files/files';
import {announce} from '@/navigation/announcer';
import {useDispatch} from '@/store/react';
import styles from './uploads.module.css';

/** Returns the uploaded share of a file, from 0 to 1. Undefined before the upload starts. */
function useProgress(clientId: string): number | undefined {
    const [progress, setProgress] = useState<number>();
    useEffect(
        () =>
            AppEventEmitter.on('upload_progress', event => {
                // The event reaches the listeners of all mounted items, so each one picks out its
                // own file.
                if (event.clientId === clientId) {
                    setProgress(event.share);
                }
            }),
        [clientId],
    );
    return progress;
}

/** Returns a blob URL for the local copy of a file. */
function useBlobUrl({localPath}: DraftFile, isUploadStarted: boolean): string | undefined {
    const [shownUrl, setShownUrl] = useState<string>();
    // biome-ignore lint/correctness/useExhaustiveDependencies: a new file is stored on the device just before its upload starts.
    useEffect(() => {
        // The item can vanish while the file is still being read. Without this flag, a URL would
        // then be created after the cleanup and never be revoked.
        let isCurrent = true;
        let url = '';
        const createUrl = async () => {
            const content = localPath && (await readFile(localPath));
            if (content && isCurrent) {
                url = URL.createObjectURL(content);
                setShownUrl(url);
            }
        };
        // A file that can't be read is no error for the user: the URL stays unset, and the item
        // can show the server's preview or an icon.
        createUrl().catch(() => undefined);
        return () => {
            isCurrent = false;
            // A blob URL keeps its content in memory until it is revoked or the page is closed.
            URL.revokeObjectURL(url);
        };
    }, [localPath, isUploadStarted]);
    return shownUrl;
}

interface UploadButtonProps {
    fileName: string;
    onPress: () => void;
}

/** Covers a file whose upload has failed. */
const UploadRetryButton = ({fileName, onPress}: UploadButtonProps) => (
    <button
        type="button"
        className={styles.retry}
        aria-label={`${useText()('mobile.post.failed_retry')}: ${fileName}`}
        onClick={onPress}
    >
        <OrvicIcon name="refresh" />
    </button>
);

const UploadRemoveButton = ({fileName, onPress}: UploadButtonProps) => (
    <button
        type="button"
        className={styles.remove}
        aria-label={`${useText()('mobile.search.remove')}: ${fileName}`}
        onClick={onPress}
    >
        <OrvicIcon name="close-circle" />
    </button>
);

interface Props {
    target: DraftTarget;
    file: DraftFile;
    /** Called when the user presses the file after its upload. */
    onPress: () => void;
}

/** Shows a file of a draft, with the progress of its upload and buttons to retry it and to remove the file. */
export function UploadItem({target, file, onPress}: Props) {
    const dispatch = useDispatch();
    const {name = '', loading, failed} = file;
    const progress = useProgress(file.clientId);
    // The flag flips once, at the first progress event, even if the share is 0. Later events leave
    // it unchanged and don't cause another read.
    const url = useBlobUrl(file, progress !== undefined);
    // Requires progress seen by this item, so a file that was uploaded before the item appeared
    // isn't announced when the draft is opened again.
    const isUploaded = progress !== undefined && !loading && !failed;
    useEffect(() => {
        if (isUploaded) {
            announce(name);
        }
    }, [isUploaded, name]);
    // An image without a local copy or a server preview gets the icon and name of an ordinary
    // file.
    const hasPicture = isImage(file) && (url !== undefined || file.has_preview_image);
    return (
        <li className={styles.item}>
            <button
                type="button"
                className={styles.preview}
                aria-label={name}
                disabled={loading || failed}
                onClick={onPress}
            >
                {hasPicture ? (
                    <FileAttachmentImage key={url} file={{...file, localPath: url}} inViewPort />
                ) : (
                    <>
                        <FileIcon file={file} />
                        <span className="line">{name}</span>
                    </>
                )}
            </button>
            {loading && !failed && <ProgressBar progress={progress ?? 0} />}
            {failed && <UploadRetryButton fileName={name} onPress={() => dispatch(retryFileUpload(target, file))} />}
            <UploadRemoveButton fileName={name} onPress={() => dispatch(handleRemoveFile(target, file))} />
        </li>
    );
}
