import {type Upload, upload} from '@platform/upload';
import type {AsyncAction} from '@/actions/server_call';
import type {MessageId} from '@/i18n/messages';
import {buildMultipart} from '@/model/files/multipart';
import type {FileInfoRecord} from '@/model/files/types';
import {ServerRequestError, throwIfUnreachable} from '@/model/server_error';
import {getFormatText} from '@/store/selectors/settings/format_text';
import {parseJson} from '@/utils/json';
import {isRecord} from '@/utils/records';

/**
 * On a slow line, the browser reports no progress for minutes: it holds back one of several uploads, and counts data as
 * sent that is still waiting on the device.
 */
const IDLE_TIMEOUT_MS = 300_000;
const PAYLOAD_TOO_LARGE = 413;

interface OutgoingFile {
    channelId: string;
    /** The id of the file in the draft. */
    clientId: string;
    name: string;
    type: string;
    content: Blob;
}

/** The server's answer. Each field may be missing. */
interface UploadResponse {
    file_infos?: FileInfoRecord[] | null;
    id?: string;
    message?: string;
}

/** Uploads a file for a post in the channel. The error has a message for the user. */
export const sendFile =
    (
        {channelId, clientId, ...file}: OutgoingFile,
        transfer: Pick<Upload, 'signal' | 'onProgress'>,
    ): AsyncAction<FileInfoRecord> =>
    async (_dispatch, getState, {client}) => {
        const url = `${client.getBaseRoute()}/files`;
        const fail = (messageId: MessageId, cause: Partial<ServerRequestError>) => {
            const message = getFormatText(getState())(messageId, {name: file.name});
            return {error: new ServerRequestError(client.getUrl(), {message, ...cause, url})};
        };
        const body = buildMultipart({channel_id: channelId, client_ids: clientId}, file);
        const {headers} = client.track('api_files_upload').getOptions({method: 'post'});
        try {
            const response = await upload(url, {...transfer, headers, body, timeoutMs: IDLE_TIMEOUT_MS});
            throwIfUnreachable(response);
            const {status: status_code, text} = response;
            const {file_infos, id: server_error_id, message} = Object(parseJson(text)) as UploadResponse;
            const info = file_infos?.[0];
            if (status_code < 300 && isRecord(info)) {
                return {data: info};
            }
            return fail(
                status_code === PAYLOAD_TOO_LARGE ? 'mobile.file_upload.too_large' : 'mobile.request.invalid_response',
                {status_code, server_error_id, ...(message && {message: String(message)})},
            );
        } catch (details) {
            return fail('mobile.file_upload.not_sent', {details});
        }
    };
