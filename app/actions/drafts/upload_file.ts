import {keepFile, readFile} from '@platform/file_cache';
import {sendFile} from '@/actions/files/send_file';
import type {DraftFile, DraftTarget} from '@/model/drafts';
import type {ServerRequestError} from '@/model/server_error';
import {perServices} from '@/services';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';

/**
 * The running uploads by `clientId`. They continue when the draft is not on the screen, and each file is uploaded only
 * once at a time.
 */
const transfersOf = perServices(() => new Map<string, AbortController>());

/** Returns the content of a file. New content is first stored on the device, so that the upload can be repeated. */
async function readContent(path: string, newContent?: Blob): Promise<Blob | undefined> {
    if (newContent) {
        await keepFile(path, newContent);
    }
    const content = await readFile(path);
    // Throws if the file no longer exists.
    await content?.slice(0, 1).arrayBuffer();
    return content;
}

/** Uploads a file of a draft. Without `newContent`, the file is read from the device's file cache. */
export const uploadFile =
    (target: DraftTarget, file: DraftFile, newContent?: Blob): Thunk<Promise<void>> =>
    async (dispatch, getState, services) => {
        const {events} = services;
        const {clientId, localPath = '', name = '', type = ''} = file;
        const transfers = transfersOf(services);
        if (transfers.has(clientId)) {
            return;
        }
        const stop = new AbortController();
        const {signal} = stop;
        transfers.set(clientId, stop);
        const stopListening = events.on('NAVIGATION_RESET', () => stop.abort());
        const report = (share: number) =>
            events.emit('upload_progress', {clientId, share: Math.round(10 * share) / 10});
        const fail = (message: string) =>
            signal.aborted || dispatch({type: 'UPLOAD_FILES_FAILURE', ...target, clientIds: [clientId], message});
        try {
            const content = await readContent(localPath, newContent).catch(() => undefined);
            if (!content || signal.aborted) {
                fail(getFormatText(getState())('mobile.file_upload.unreadable', {name}));
                return;
            }
            report(0);
            const outgoing = {channelId: target.channelId, clientId, name, type, content};
            const {data, error} = await dispatch(sendFile(outgoing, {signal, onProgress: report}));
            if (data) {
                dispatch({type: 'RECEIVED_UPLOAD_FILES', ...target, data: [{...data, clientId}]});
            } else {
                fail((error as ServerRequestError).message);
            }
        } finally {
            stopListening();
            transfers.delete(clientId);
        }
    };

export const stopUpload =
    (clientId: string): Thunk =>
    (_dispatch, _getState, services) =>
        transfersOf(services).get(clientId)?.abort();
