import type {AnyFile} from '@/model/files/files';
import type {Thunk} from '@/store/store';

/* The alerts for documents that can't be opened. */

export const alertDownloadDocumentDisabled =
    (): Thunk =>
    (_dispatch, _getState, {tell}) =>
        tell({title: 'mobile.downloader.disabled_title', text: 'mobile.downloader.disabled_description'});

export const alertDownloadFailed =
    (): Thunk =>
    (_dispatch, _getState, {tell}) =>
        tell({title: 'mobile.downloader.failed_title', text: 'mobile.downloader.failed_description'});

/** Says that the device has no app for this type of file. */
export const alertFailedToOpenDocument =
    ({extension = ''}: AnyFile, fileType = extension.toUpperCase()): Thunk =>
    (_dispatch, _getState, {tell}) =>
        tell({
            title: 'mobile.document_preview.failed_title',
            text: 'mobile.document_preview.failed_description',
            values: {fileType},
        });
