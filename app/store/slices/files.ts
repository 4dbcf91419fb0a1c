import type {DraftKey} from '@/model/drafts';
import type {FileInfoRecord} from '@/model/files/types';
import type {FilesState} from '@/store/state';
import {combineReducers, type NoData, slice} from '../slice';
import {fileIdsByPostId, filesById} from './files/files';

export interface FileTypes {
    UPLOAD_FILES_FAILURE: DraftKey & {clientIds?: string[]; error?: unknown; message?: string};
    RECEIVED_FILES_FOR_POST: {data: FileInfoRecord[]; postId: string};
    RECEIVED_UPLOAD_FILES: DraftKey & {data: Array<FileInfoRecord & {clientId: string}>};

    /* Unused: only app/unused dispatches these, if anything. */
    UPLOAD_FILES_REQUEST: NoData;
    UPLOAD_FILES_SUCCESS: NoData;
    UPLOAD_FILES_CANCEL: NoData;
    RECEIVED_FILE_PUBLIC_LINK: {data: {link: string}};
}

/** The files of posts, and the public link that was requested last. */
export const files = combineReducers<FilesState>({
    files: filesById,
    fileIdsByPostId,
    filePublicLink: slice({link: ''}, {RECEIVED_FILE_PUBLIC_LINK: (_link, {data}) => data}),
});
