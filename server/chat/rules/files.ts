import {getMimeType} from 'hono/utils/mime';
import type {ChannelRecord} from '@/model/channels/types';
import type {Chat} from '../chat';
import type {FileRow, UserRow} from '../db';
import {ApiError, invalidParam} from '../errors';
import {readImageSize} from './image_size';

export interface NewFile {
    name: string;
    content: Uint8Array;
    /** Told by the name's extension when it is left out. */
    type?: string;
}

const DEFAULT_MAX_SIZE = 50 * 1024 * 1024;
/** A picture of so few bytes is its own small preview. */
const MINI_PREVIEW_BYTES = 4096;

const typeOf = (name: string): string => getMimeType(name)?.split(';')[0] ?? 'application/octet-stream';

/** An uploaded file, which waits for the post that names it in `file_ids`. */
export function addFile(chat: Chat, user: UserRow, channel: ChannelRecord, {name, content, type}: NewFile): FileRow {
    if (content.byteLength > (Number(chat.db.config.MaxFileSize) || DEFAULT_MAX_SIZE)) {
        throw new ApiError(
            413,
            'api.file.upload_file.too_large.app_error',
            'Unable to upload file. File is too large.',
        );
    }
    const extension = /\.([^.]+)$/.exec(name)?.[1]?.toLowerCase() ?? '';
    const mimeType = type || typeOf(name);
    const image = readImageSize(content);
    const now = chat.now();
    const file: FileRow = {
        id: chat.newId(),
        user_id: user.id,
        channel_id: channel.id,
        post_id: '',
        name,
        extension,
        size: content.byteLength,
        mime_type: mimeType,
        width: image?.width ?? 0,
        height: image?.height ?? 0,
        has_preview_image: image !== undefined,
        mini_preview:
            image && content.byteLength <= MINI_PREVIEW_BYTES ? Buffer.from(content).toString('base64') : null,
        create_at: now,
        update_at: now,
        delete_at: 0,
        stored: {content, type: mimeType},
    };
    chat.db.files.set(file.id, file);
    return file;
}

/** The author's files for a new post: uploaded to its channel, and not yet part of another post. */
export function takeFiles({db}: Chat, user: UserRow, channel: ChannelRecord, fileIds: readonly string[]): FileRow[] {
    return fileIds.map(id => {
        const file = db.files.get(id);
        if (file?.user_id !== user.id || file.channel_id !== channel.id || file.post_id !== '') {
            throw invalidParam('file_ids');
        }
        return file;
    });
}
