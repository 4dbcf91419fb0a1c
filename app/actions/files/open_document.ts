import {deleteFile} from '@platform/file_cache';
import {openFile} from '@platform/file_viewer';
import {type AnyFile, getLocalPath} from '@/model/files/files';
import {canDownloadFilesOnMobile} from '@/store/selectors/config';
import type {Thunk} from '@/store/store';
import {signal} from '@/utils/emitter';
import {alertDownloadDocumentDisabled, alertDownloadFailed, alertFailedToOpenDocument} from './document_alerts';
import {getFileContent, isAborted} from './get_file_content';

/*
 * This folder downloads files: `getFileContent` those of messages, and `ImageCache` those from the web. The folder
 * uploads sends files.
 */

interface Download {
    abort: AbortController;
    progress?: number;
}

/** File id to its running download. Downloads continue while the message is not on the screen. */
const downloads = new Map<string, Download>();
const downloadsChanged = signal();

/** The progress of running downloads, for the rows that show the documents. */
export const documentDownloads = {
    subscribe: downloadsChanged.listen,
    /** Returns the progress from 0 to 1, or undefined if the file is not being downloaded. */
    getProgress: (fileId: string): number | undefined => downloads.get(fileId)?.progress,
};

/** Removes a finished download. A cancelled one may end after a new download of the same file has started. */
function removeDownload(fileId: string, download: Download): void {
    if (downloads.get(fileId) === download) {
        downloads.delete(fileId);
        downloadsChanged.notify();
    }
}

/**
 * Opens a PDF or text file in a new window, and saves other documents to the user's downloads. If that fails, tells the
 * user, with `fileType` in the message, and deletes the stored copy, so that the next attempt downloads it again.
 */
export const showDocument =
    (file: AnyFile, content: File, fileType?: string): Thunk<Promise<void>> =>
    async dispatch => {
        try {
            await openFile(content, file.id);
        } catch {
            dispatch(alertFailedToOpenDocument(file, fileType));
            await deleteFile(getLocalPath(file) ?? '');
        }
    };

/**
 * Downloads a document if necessary, and passes it to `showDocument`. Tells the user if that fails or is not allowed.
 * Calling it again during the download cancels the download.
 */
export const openDocument =
    (file: AnyFile): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const {id = ''} = file;
        if (!canDownloadFilesOnMobile(getState())) {
            dispatch(alertDownloadDocumentDisabled());
            return;
        }
        const running = downloads.get(id);
        if (running) {
            running.abort.abort();
            removeDownload(id, running);
            return;
        }

        const download: Download = {abort: new AbortController()};
        const {signal: stop} = download.abort;
        const onProgress = (progress: number) => {
            download.progress = progress;
            downloadsChanged.notify();
        };
        downloads.set(id, download);
        try {
            const content = await dispatch(getFileContent(file, {signal: stop, onProgress}));
            stop.throwIfAborted();
            await dispatch(showDocument(file, content));
        } catch (error) {
            if (!isAborted(error)) {
                dispatch(alertDownloadFailed());
            }
        } finally {
            removeDownload(id, download);
        }
    };
