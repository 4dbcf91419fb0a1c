import {readFile} from '@platform/file_cache';
import {useEffect, useState} from 'react';
import {handleRemoveFile, retryFileUpload} from '@/actions/drafts/draft_files';
import {FileAttachmentImage} from '@/components/files/file_attachment_image';
import {FileIcon} from '@/components/files/file_icon';
import {ProgressBar} from '@/components/files/progress_bar';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {useText} from '@/i18n/use_text';
import type {DraftFile, DraftTarget} from '@/model/drafts';
import {AppEventEmitter} from '@/model/events';
import {isImage} from '@/model/files/files';
import {useDispatch} from '@/store/react';
import styles from './uploads.module.css';

/** How much of a file is sent: nothing until the device keeps the file and begins to send it. */
function useProgress(clientId: string): number | undefined {
    const [progress, setProgress] = useState<number>();
    useEffect(
        () =>
            AppEventEmitter.on('upload_progress', event => {
                if (event.clientId === clientId) {
                    setProgress(event.share);
                }
            }),
        [clientId],
    );
    return progress;
}

/** Where the page finds a picture that the device keeps. It looks again once the file has begun to be sent. */
function useLocalAddress({localPath}: DraftFile, hasBegun: boolean): string | undefined {
    const [address, setAddress] = useState<string>();
    // biome-ignore lint/correctness/useExhaustiveDependencies: a file that was chosen just now isn't kept yet.
    useEffect(() => {
        let isShown = true;
        let made = '';
        const show = async () => {
            const content = localPath && (await readFile(localPath));
            if (content && isShown) {
                made = URL.createObjectURL(content);
                setAddress(made);
            }
        };
        show().catch(() => undefined);
        return () => {
            isShown = false;
            URL.revokeObjectURL(made);
        };
    }, [localPath, hasBegun]);
    return address;
}

interface Props {
    target: DraftTarget;
    file: DraftFile;
    onPress: () => void;
}

/** A file of a draft: on its way, sent, or to be sent again. */
export function UploadItem({target, file, onPress}: Props) {
    const text = useText();
    const dispatch = useDispatch();
    const {name = '', loading, failed} = file;
    const progress = useProgress(file.clientId);
    const address = useLocalAddress(file, progress !== undefined);
    const hasPicture = isImage(file) && (address !== undefined || file.has_preview_image);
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
                    <FileAttachmentImage key={address} file={{...file, localPath: address}} inViewPort />
                ) : (
                    <>
                        <FileIcon file={file} />
                        <span className="line">{name}</span>
                    </>
                )}
            </button>
            {loading && !failed && <ProgressBar progress={progress ?? 0} />}
            {failed && (
                <button
                    type="button"
                    className={styles.retry}
                    aria-label={`${text('mobile.post.failed_retry')}: ${name}`}
                    onClick={() => dispatch(retryFileUpload(target, file))}
                >
                    <OrvicIcon name="refresh" />
                </button>
            )}
            <button
                type="button"
                className={styles.remove}
                aria-label={`${text('mobile.search.remove')}: ${name}`}
                onClick={() => dispatch(handleRemoveFile(target, file))}
            >
                <OrvicIcon name="close-circle" />
            </button>
        </li>
    );
}
