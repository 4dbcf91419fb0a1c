import {memo, useEffect} from 'react';
import {handleRemoveLastFile, resumeUploads} from '@/actions/drafts/draft_files';
import {useText} from '@/i18n/use_text';
import type {FileError} from '@/model/composer/file_limits';
import type {DraftFile, DraftTarget} from '@/model/drafts';
import {openGalleryAtIndex} from '@/navigation/open/open_gallery';
import {useBackHandler} from '@/navigation/screen_context';
import {useDispatch} from '@/store/react';
import {UploadItem} from './upload_item';
import styles from './uploads.module.css';

interface Props {
    target: DraftTarget;
    files: DraftFile[];
    /** What is wrong with the files that were chosen last. */
    faults: FileError[];
}

/** The files of a draft. Back takes the last one away. */
export const Uploads = memo(function Uploads({target, files, faults}: Props) {
    const say = useText();
    const dispatch = useDispatch();
    const {channelId, rootId} = target;
    useEffect(() => {
        dispatch(resumeUploads({channelId, rootId}));
    }, [dispatch, channelId, rootId]);
    useBackHandler(() => dispatch(handleRemoveLastFile(target)), files.length > 0);

    const finished = files.filter(({loading, failed}) => !loading && !failed);
    const open = (file: DraftFile) =>
        openGalleryAtIndex(
            finished.indexOf(file),
            // The gallery shows what the server has.
            finished.map(({localPath, ...info}) => info),
        );
    const warnings = faults.map(({id, values}) => say(id, values));
    const errors = [...new Set([...warnings, ...files.map(({error}) => error)])].filter(Boolean);
    return (
        <>
            {files.length > 0 && (
                <ul className={styles.files}>
                    {files.map(file => (
                        <UploadItem key={file.clientId} target={target} file={file} onPress={() => open(file)} />
                    ))}
                </ul>
            )}
            {errors.map(error => (
                <p key={error} role="alert" className={`error ${styles.warning}`}>
                    {error}
                </p>
            ))}
        </>
    );
});
