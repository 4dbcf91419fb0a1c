import {deleteShare, getSharedFile} from '@platform/shared_content';
import {type AsyncAction, callServer, withRetry} from '@/actions/server_call';
import {forceLogoutIfNecessary} from '@/actions/session/expired_session';
import {untilAnswered} from '@/actions/until_answered';
import {sendFile} from '@/actions/uploads/send_file';
import type {PostRecord} from '@/model/posts/types';
import {isNetworkError} from '@/model/server_error';
import {generateId} from '@/utils/generate_id';
import type {RetryPolicy} from '@/utils/retry';
import {readDraft, updateDraft} from './share_draft';
import type {ShareFile} from './shared_items';

export interface SharePayload {
    channelId: string;
    currentUserId: string;
    files: ShareFile[];
    /** The text of the message. */
    value: string;
}

export interface Transfer {
    /** Cancels the sending. */
    signal: AbortSignal;
    /** Called with the sent part of the files, from 0 to 1. */
    onProgress: (share: number) => void;
}

/** Retries while the server can't be reached, until the user cancels. */
function untilConnected({signal}: Transfer): RetryPolicy {
    const {retries, pause} = untilAnswered(() => !signal.aborted);
    return {
        retries,
        pause(failures, error) {
            if (!isNetworkError(error)) {
                throw error;
            }
            return pause?.(failures, error);
        },
    };
}

/**
 * Returns what an earlier attempt to send the same message has uploaded, and stores that the user is sending. A message
 * with another text or channel is a new one: the server may have posted the earlier one, with its files.
 */
function startSending({currentUserId, channelId, value}: SharePayload) {
    const {pendingPostId = '', fileIds = [], fileChannelId, postedText = value} = readDraft();
    const isSame = pendingPostId.startsWith(`${currentUserId}:`) && fileChannelId === channelId && postedText === value;
    const attempt = isSame
        ? {pendingPostId, fileIds}
        : {pendingPostId: `${currentUserId}:${Date.now()}`, fileIds: [], postedText: undefined};
    updateDraft({...attempt, fileChannelId: channelId, senderId: currentUserId});
    return attempt;
}

/** Uploads one file after the other, and returns the ids of all. */
const uploadFiles =
    ({files, channelId}: SharePayload, uploaded: string[], transfer: Transfer): AsyncAction<string[]> =>
    async dispatch => {
        const fileIds = [...uploaded];
        for (const {fullPath, filename: name, mimeType: type} of files.slice(uploaded.length)) {
            const upload = sendFile(
                {channelId, clientId: generateId(), name, type, content: getSharedFile(fullPath)},
                {...transfer, onProgress: share => transfer.onProgress((fileIds.length + share) / files.length)},
            );
            const {data, error} = await dispatch(withRetry(upload, untilConnected(transfer)));
            if (!data) {
                return {error};
            }
            fileIds.push(data.id);
            updateDraft({fileIds});
        }
        return {data: fileIds};
    };

const createPost =
    (payload: SharePayload, transfer: Transfer): AsyncAction<PostRecord> =>
    async dispatch => {
        const {pendingPostId: pending_post_id, fileIds} = startSending(payload);
        const {data: file_ids, error} = await dispatch(uploadFiles(payload, fileIds, transfer));
        if (!file_ids) {
            return {error};
        }
        const {channelId: channel_id, currentUserId: user_id, value: message} = payload;
        const post = {channel_id, user_id, message, file_ids, pending_post_id};
        updateDraft({postedText: message});
        const request = callServer(client => client.createPost(post), {report: false});
        return dispatch(withRetry(request, untilConnected(transfer)));
    };

/**
 * Uploads the files, posts the message, and deletes the share from the device. Continues an earlier attempt of the same
 * user, so that nothing is posted twice, and waits for a connection. Signs the user out if the session has expired.
 * After a failure, the caller clears the draft's `senderId`, or the page sends again when it is next opened. If the user
 * cancels too late, the message is posted, but the share stays on the device.
 */
export const sendShare =
    (payload: SharePayload, transfer: Transfer): AsyncAction<PostRecord> =>
    async dispatch => {
        const result = await dispatch(createPost(payload, transfer));
        if (result.data) {
            await (transfer.signal.aborted || deleteShare());
        } else {
            dispatch(forceLogoutIfNecessary(result.error));
        }
        return result;
    };
