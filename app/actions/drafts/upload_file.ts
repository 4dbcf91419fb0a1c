import {keepFile, readFile} from '@platform/file_cache';
import {sendFile} from '@/actions/files/send_file';
import type {DraftFile, DraftTarget} from '@/model/drafts';
import type {ServerRequestError} from '@/model/server_error';
import {perServices} from '@/services';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';

/** By the file's `clientId`. A file is sent once at a time, whoever asks, and goes on while its draft is out of sight. */
const transfersOf = perServices(() => new Map<string, AbortController>());

/** A file's content, which the device keeps from the first time on. */
async function read(path: string, given?: Blob): Promise<Blob | undefined> {
    if (given) {
        await keepFile(path, given);
    }
    const content = await readFile(path);
    // Fails if the file is gone.
    await content?.slice(0, 1).arrayBuffer();
    return content;
}

/** Sends a draft's file to the server. Without its content it is read from where the device keeps it. */
export const uploadFile =
    (target: DraftTarget, file: DraftFile, given?: Blob): Thunk<Promise<void>> =>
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
        const forget = events.on('NAVIGATION_RESET', () => stop.abort());
        const report = (share: number) =>
            events.emit('upload_progress', {clientId, share: Math.round(10 * share) / 10});
        const fail = (message: string) =>
            signal.aborted || dispatch({type: 'UPLOAD_FILES_FAILURE', ...target, clientIds: [clientId], message});
        try {
            const content = await read(localPath, given).catch(() => undefined);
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
            forget();
            transfers.delete(clientId);
        }
    };

export const stopUpload =
    (clientId: string): Thunk =>
    (_dispatch, _getState, services) =>
        transfersOf(services).get(clientId)?.abort();
