import {deleteFile} from '@platform/file_cache';
import {openFile} from '@platform/file_viewer';
import {type AnyFile, getLocalPath} from '@/model/files/files';
import {canDownloadFilesOnMobile} from '@/store/selectors/config';
import type {Thunk} from '@/store/store';
import {signal} from '@/utils/emitter';
import {prepareFile, wasStopped} from './prepare_file';

interface Download {
    abort: AbortController;
    progress?: number;
}

/** By file. They go on when the rows that show them are out of sight. */
const downloads = new Map<string, Download>();
const changed = signal();

export const documentDownloads = {
    subscribe: changed.listen,
    /** From 0 to 1, and nothing when the document isn't being fetched. */
    getProgress: (fileId: string): number | undefined => downloads.get(fileId)?.progress,
};

/** One that was stopped may end late, when the next one for the same file runs. */
function end(fileId: string, download: Download): void {
    if (downloads.get(fileId) === download) {
        downloads.delete(fileId);
        changed.tell();
    }
}

/** Shows a file that is on the device. One that can't be shown is not kept, so that the next try fetches it anew. */
export const showDocument =
    (file: AnyFile, content: File, fileType: string): Thunk<Promise<void>> =>
    async (_dispatch, _getState, {tell}) => {
        try {
            await openFile(content);
        } catch {
            tell({
                title: 'mobile.document_preview.failed_title',
                text: 'mobile.document_preview.failed_description',
                values: {fileType},
            });
            await deleteFile(getLocalPath(file) ?? '');
        }
    };

/** Fetches a document unless it is there, and shows it. While it comes, the same call stops that. */
export const openDocument =
    (file: AnyFile): Thunk<Promise<void>> =>
    async (dispatch, getState, {tell}) => {
        const {id = '', extension = ''} = file;
        if (!canDownloadFilesOnMobile(getState())) {
            tell({title: 'mobile.downloader.disabled_title', text: 'mobile.downloader.disabled_description'});
            return;
        }
        const running = downloads.get(id);
        if (running) {
            running.abort.abort();
            end(id, running);
            return;
        }

        const download: Download = {abort: new AbortController()};
        const {signal: stop} = download.abort;
        const onProgress = (progress: number) => {
            download.progress = progress;
            changed.tell();
        };
        downloads.set(id, download);
        try {
            const content = await dispatch(prepareFile(file, {signal: stop, onProgress}));
            stop.throwIfAborted();
            await dispatch(showDocument(file, content, extension.toUpperCase()));
        } catch (error) {
            if (!wasStopped(error)) {
                tell({title: 'mobile.downloader.failed_title', text: 'mobile.downloader.failed_description'});
            }
        } finally {
            end(id, download);
        }
    };
