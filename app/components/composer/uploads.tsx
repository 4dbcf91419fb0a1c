import {memo, useEffect, useLayoutEffect, useRef} from 'react';
import {handleRemoveLastFile, resumeUploads} from '@/actions/uploads/draft_files';
import {useText} from '@/i18n/use_text';
import type {FileError} from '@/model/composer/file_limits';
import {summarizeUploadErrors} from '@/model/composer/upload_errors';
import type {DraftFile, DraftTarget} from '@/model/drafts';
import {openGalleryAtIndex} from '@/navigation/open/open_gallery';
import {useBackHandler} from '@/navigation/screen_context';
import {useDispatch} from '@/store/react';
import {UploadItem} from './upload_item';
import styles from './uploads.module.css';

interface Props {
    target: DraftTarget;
    files: DraftFile[];
    /** The errors of files that could not be added to the draft. */
    fileErrors: FileError[];
}

/**
 * Shows the files of a draft and their errors, and resumes interrupted uploads. The list scrolls to a new file. The
 * phone's Back removes the last one.
 */
export const Uploads = memo(function Uploads({target, files, fileErrors}: Props) {
    const t = useText();
    const dispatch = useDispatch();
    const {channelId, rootId} = target;
    useEffect(() => {
        dispatch(resumeUploads({channelId, rootId}));
    }, [dispatch, channelId, rootId]);
    const list = useRef<HTMLUListElement>(null);
    const count = useRef(files.length);
    useLayoutEffect(() => {
        if (files.length > count.current) {
            list.current?.scrollTo({left: list.current.scrollWidth});
        }
        count.current = files.length;
    }, [files.length]);
    useBackHandler(() => dispatch(handleRemoveLastFile(target)), files.length > 0, {isForBrowser: true});

    const uploaded = files.filter(({loading, failed}) => !loading && !failed);
    const openGallery = (file: DraftFile) =>
        openGalleryAtIndex(
            uploaded.indexOf(file),
            // Without a local path, the gallery loads the file from the server.
            uploaded.map(({localPath, ...info}) => info),
        );
    const messages = [...fileErrors.map(({id, values}) => t(id, values)), ...summarizeUploadErrors(files)];
    return (
        <div className={styles.uploads}>
            {files.length > 0 && (
                <ul ref={list} className={styles.files}>
                    {files.map(file => (
                        <UploadItem key={file.clientId} target={target} file={file} onPress={() => openGallery(file)} />
                    ))}
                </ul>
            )}
            {[...new Set(messages)].map(message => (
                <p key={message} role="alert" className={`error ${styles.warning}`}>
                    {message}
                </p>
            ))}
        </div>
    );
});
