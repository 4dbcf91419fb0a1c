import {keepFile, readFile} from '@platform/file_cache';
import {upload} from '@platform/upload';
import type {MessageId} from '@/i18n/messages';
import type {DraftFile, DraftTarget} from '@/model/drafts';
import {buildMultipart} from '@/model/files/multipart';
import type {FileInfoRecord} from '@/model/files/types';
import {perServices} from '@/services';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';
import {isRecord} from '@/utils/records';

const SILENCE = 60_000;
const TOO_LARGE = 413;

/** Says why a file did not arrive: in the server's words, or by a text of ours. */
class UploadError extends Error {
    readonly id?: MessageId;

    constructor(id?: MessageId, message = '') {
        super(message);
        this.id = id;
    }
}

/** By the file's `clientId`. A file is sent once at a time, whoever asks, and goes on while its draft is out of sight. */
const transfersOf = perServices(() => new Map<string, AbortController>());

/** A file's content, which the device keeps from the first time on. */
async function read(path: string, given?: Blob): Promise<Blob> {
    if (given) {
        await keepFile(path, given);
    }
    const content = await readFile(path);
    const isReadable = await content
        ?.slice(0, 1)
        .arrayBuffer()
        .then(
            () => true,
            () => false,
        );
    if (!content || !isReadable) {
        throw new UploadError('mobile.file_upload.unreadable');
    }
    return content;
}

function readAnswer({status, text}: {status: number; text: string}): FileInfoRecord {
    let answer: unknown;
    try {
        answer = JSON.parse(text);
    } catch {
        throw new UploadError(
            status === TOO_LARGE ? 'mobile.file_upload.too_large' : 'mobile.request.invalid_response',
        );
    }
    const {file_infos: files, message} = Object(answer) as {file_infos?: FileInfoRecord[]; message?: unknown};
    const [info] = Array.isArray(files) ? files : [];
    if (status >= 300 || !isRecord(info)) {
        throw typeof message === 'string' && message
            ? new UploadError(undefined, message)
            : new UploadError('mobile.request.invalid_response');
    }
    return info;
}

/** Sends a draft's file to the server. Without its content it is read from where the device keeps it. */
export const uploadFile =
    (target: DraftTarget, file: DraftFile, given?: Blob): Thunk<Promise<void>> =>
    async (dispatch, getState, services) => {
        const {client, events} = services;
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
        try {
            const content = await read(localPath, given);
            signal.throwIfAborted();
            report(0);
            const body = buildMultipart({channel_id: target.channelId, client_ids: clientId}, {name, type, content});
            const {headers} = client.track('api_files_upload').getOptions({method: 'post'});
            const url = `${client.getBaseRoute()}/files`;
            const answer = await upload(url, {headers, body, signal, silence: SILENCE, onProgress: report});
            dispatch({type: 'RECEIVED_UPLOAD_FILES', ...target, data: [{...readAnswer(answer), clientId}]});
        } catch (error) {
            if (!signal.aborted) {
                const {id = 'mobile.file_upload.not_sent', message} =
                    error instanceof UploadError ? error : new UploadError();
                const words = message || getFormatText(getState())(id, {name});
                dispatch({type: 'UPLOAD_FILES_FAILURE', ...target, clientIds: [clientId], message: words});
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
