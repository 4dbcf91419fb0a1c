import {deleteFile, getDraftFilePath, keepFile} from '@platform/file_cache';
import {checkFiles, type FileError} from '@/model/composer/file_limits';
import type {DraftFile, DraftTarget} from '@/model/drafts';
import {getCurrentUserId} from '@/store/selectors/current';
import {getFileLimits, selectFilesFromDraft} from '@/store/selectors/drafts';
import type {Thunk} from '@/store/store';
import {generateId} from '@/utils/generate_id';
import {getExtension, lookupMimeType} from '@/utils/mime_types';
import {stopUpload, uploadDraftFile} from './upload_draft_file';

function toDraftFile(userId: string, {name}: File): DraftFile {
    const clientId = generateId();
    const localPath = getDraftFilePath(userId, clientId);
    return {clientId, localPath, name, type: lookupMimeType(name), extension: getExtension(name)};
}

/** Makes a file smaller, which can take seconds. */
export type Compress = (file: File) => Promise<File>;

/**
 * First stores the file on the device. A browser that lacks memory for the compression may close the app, which then
 * uploads the file as it is at the next start.
 */
async function keepAndCompress({localPath = ''}: DraftFile, content: File, compress: Compress): Promise<File> {
    await keepFile(localPath, content);
    return compress(content);
}

/**
 * Adds files to a draft, and uploads them. Leaves out empty files, and adds none if one is too large or if there are
 * too many. Returns the errors to show. While `compress` runs, the files are in the draft, which can't be sent yet.
 */
export const initUploadFiles =
    (target: DraftTarget, files: File[], compress?: Compress): Thunk<FileError[]> =>
    (dispatch, getState) => {
        const state = getState();
        const present = selectFilesFromDraft(state, target).length;
        const limits = getFileLimits(state);
        // The server checks the size of compressed files.
        const {accepted, errors} = checkFiles(files, present, compress ? {...limits, maxSize: Infinity} : limits);
        if (accepted.length) {
            const added = accepted.map(file => toDraftFile(getCurrentUserId(state), file));
            dispatch({type: 'SET_TEMP_UPLOAD_FILES_FOR_POST_DRAFT', ...target, clientIds: added});
            added.forEach((file, index) => {
                const content = accepted[index];
                const newContent = content && compress ? keepAndCompress(file, content, compress) : content;
                dispatch(uploadDraftFile(target, file, newContent));
            });
        }
        return errors;
    };

/** Restarts the uploads that were running when the app was closed. */
export const resumeUploads =
    (target: DraftTarget): Thunk =>
    (dispatch, getState) => {
        for (const file of selectFilesFromDraft(getState(), target).filter(({loading}) => loading)) {
            dispatch(uploadDraftFile(target, file));
        }
    };

export const retryFileUpload =
    (target: DraftTarget, file: DraftFile): Thunk =>
    dispatch => {
        dispatch({type: 'RETRY_UPLOAD_FILE_FOR_POST', ...target, clientId: file.clientId});
        dispatch(uploadDraftFile(target, file));
    };

const discardFiles =
    (files: readonly DraftFile[]): Thunk =>
    dispatch => {
        for (const {clientId, localPath = ''} of files) {
            dispatch(stopUpload(clientId));
            deleteFile(localPath).catch(() => undefined);
        }
    };

/** Removes a file from a draft, stops its upload, and deletes the copy on the device. */
export const handleRemoveFile =
    (target: DraftTarget, file: DraftFile): Thunk =>
    dispatch => {
        dispatch({type: 'REMOVE_FILE_FROM_POST_DRAFT', ...target, clientId: file.clientId});
        dispatch(discardFiles([file]));
    };

export const handleRemoveLastFile =
    (target: DraftTarget): Thunk =>
    (dispatch, getState) => {
        const last = selectFilesFromDraft(getState(), target).at(-1);
        if (last) {
            dispatch(handleRemoveFile(target, last));
        }
    };

export const handleClearFiles =
    (target: DraftTarget): Thunk =>
    (dispatch, getState) => {
        const files = selectFilesFromDraft(getState(), target);
        if (files.length) {
            dispatch({type: 'CLEAR_FILES_FOR_POST_DRAFT', ...target});
            dispatch(discardFiles(files));
        }
    };

export const handleClearFailedFiles =
    (target: DraftTarget): Thunk =>
    (dispatch, getState) => {
        const failed = selectFilesFromDraft(getState(), target).filter(file => file.failed);
        dispatch({type: 'CLEAR_FAILED_FILES_FOR_POST_DRAFT', ...target});
        dispatch(discardFiles(failed));
    };
