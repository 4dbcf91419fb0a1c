import {useEffect, useState} from 'react';
import {type Compress, initUploadFiles} from '@/actions/uploads/draft_files';
import {type FileError, findFileError} from '@/model/composer/file_limits';
import type {DraftTarget} from '@/model/drafts';
import {useDispatch, useSelector} from '@/store/react';
import {getFileLimits} from '@/store/selectors/drafts';

const ERROR_DURATION_MS = 5000;

const NO_ERRORS: FileError[] = [];

/**
 * Returns functions that add files to a draft and upload them, or check whether it can have another one, and the errors
 * to show. The errors disappear after some seconds, or once the draft has fewer files than when they appeared.
 */
export function useAddFiles(target: DraftTarget, fileCount: number) {
    const dispatch = useDispatch();
    const limits = useSelector(getFileLimits);
    const [latest, setLatest] = useState<{errors: FileError[]; fileCount: number}>();
    useEffect(() => {
        const timer = latest && setTimeout(() => setLatest(undefined), ERROR_DURATION_MS);
        return () => clearTimeout(timer);
    }, [latest]);
    const showErrors = (errors: FileError[]) => setLatest({errors, fileCount});

    return {
        fileErrors: latest && fileCount >= latest.fileCount ? latest.errors : NO_ERRORS,
        canUploadFiles: limits.areAllowed,
        addFiles: (files: File[], compress?: Compress) =>
            showErrors(dispatch(initUploadFiles(target, files, compress))),
        /** Returns whether the draft can have another file. If not, `fileErrors` says why. */
        checkFileLimit: (): boolean => {
            const error = findFileError([], fileCount + 1, limits);
            if (error) {
                showErrors([error]);
            }
            return !error;
        },
    };
}
