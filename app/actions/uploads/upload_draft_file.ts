import {keepFile, readFile} from '@platform/file_cache';
import {ImageCache} from '@/actions/files/image_cache';
import type {AsyncAction} from '@/actions/server_call';
import {forceLogoutIfNecessary} from '@/actions/session/expired_session';
import type {DraftFile, DraftTarget} from '@/model/drafts';
import type {FileInfoRecord} from '@/model/files/types';
import type {ServerRequestError} from '@/model/server_error';
import {perServices} from '@/services';
import type {ActionOf} from '@/store/actions';
import {selectFilesFromDraft} from '@/store/selectors/drafts';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';
import {convertHeic} from './convert_heic';
import {sendFile} from './send_file';

/** Replaces uploading files of a draft by the server's records of them. */
export const uploadComplete = (
    target: DraftTarget,
    fileInfos: Array<FileInfoRecord & Pick<DraftFile, 'clientId'>>,
): ActionOf<'RECEIVED_UPLOAD_FILES'> => ({type: 'RECEIVED_UPLOAD_FILES', ...target, data: fileInfos});

/** Marks files of a draft as failed. The composer shows the error message. */
export const uploadFailed = (
    target: DraftTarget,
    clientIds: string[],
    message: string,
): ActionOf<'UPLOAD_FILES_FAILURE'> => ({type: 'UPLOAD_FILES_FAILURE', ...target, clientIds, message});

/**
 * The running uploads by `clientId`. They continue when the draft is not on the screen, and each file is uploaded only
 * once at a time.
 */
const transfersOf = perServices('uploads', () => new Map<string, AbortController>());

/**
 * The number of files that are sent at once. Many browsers open only six connections to a server, and the uploads must
 * not keep messages waiting.
 */
const MAX_PARALLEL = 3;

const slotsOf = perServices('upload slots', () => ({used: 0, waiting: [] as Array<() => void>}));

/** Sends a file when fewer than `MAX_PARALLEL` others are being sent. */
const sendInSlot =
    (send: AsyncAction<FileInfoRecord>): AsyncAction<FileInfoRecord> =>
    async (dispatch, _getState, services) => {
        const slots = slotsOf(services);
        if (slots.used < MAX_PARALLEL) {
            slots.used += 1;
        } else {
            await new Promise<void>(resolve => slots.waiting.push(resolve));
        }
        try {
            return await dispatch(send);
        } finally {
            const startNext = slots.waiting.shift();
            if (startNext) {
                startNext();
            } else {
                slots.used -= 1;
            }
        }
    };

/**
 * Returns the content of a draft's file. New content is first stored on the device, so that the upload can be repeated.
 * A file from the web is downloaded first.
 */
const readContent =
    ({localPath = '', name = ''}: DraftFile, newContent?: Blob): Thunk<Promise<Blob | undefined>> =>
    async dispatch => {
        if (newContent) {
            await keepFile(localPath, newContent);
        }
        const isOnWeb = /^https?:/.test(localPath);
        const path = isOnWeb ? await dispatch(ImageCache.cache(name, localPath)) : localPath;
        const content = path ? await readFile(path) : undefined;
        // Throws if the file no longer exists.
        await content?.slice(0, 1).arrayBuffer();
        return content;
    };

/**
 * Uploads a file of a draft, and marks it as failed if that fails. The event `upload_progress` tells the progress.
 * Without `newContent`, the file is read from its `localPath`. Does nothing if the file is being uploaded already.
 */
export const uploadDraftFile =
    (target: DraftTarget, file: DraftFile, newContent?: Blob | Promise<Blob>): Thunk<Promise<void>> =>
    async (dispatch, getState, services) => {
        const {events} = services;
        const {clientId, name = '', type = ''} = file;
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
        // When a thread is deleted, its draft moves to the channel.
        const findTarget = () =>
            selectFilesFromDraft(getState(), target).some(stored => stored.clientId === clientId)
                ? target
                : {channelId: target.channelId};
        const fail = (message: string) => signal.aborted || dispatch(uploadFailed(findTarget(), [clientId], message));
        try {
            const readyContent = await newContent;
            // The copy of a file that was removed meanwhile would stay on the device.
            const content = signal.aborted
                ? undefined
                : await dispatch(readContent(file, readyContent)).catch(() => undefined);
            if (!content || signal.aborted) {
                fail(getFormatText(getState())('mobile.file_upload.unreadable', {name}));
                return;
            }
            report(0);
            const outgoing = {channelId: target.channelId, clientId, ...(await convertHeic({name, type, content}))};
            const {data, error} = await dispatch(sendInSlot(sendFile(outgoing, {signal, onProgress: report})));
            if (data) {
                dispatch(uploadComplete(findTarget(), [{...data, clientId}]));
            } else {
                // Signing out aborts the upload, and the next session resumes it.
                await dispatch(forceLogoutIfNecessary(error));
                fail((error as ServerRequestError).message);
            }
        } finally {
            stopListening();
            transfers.delete(clientId);
        }
    };

/** Cancels an upload. The file stays in the draft as one that is being uploaded, until the caller removes it. */
export const stopUpload =
    (clientId: string): Thunk =>
    (_dispatch, _getState, services) =>
        transfersOf(services).get(clientId)?.abort();
