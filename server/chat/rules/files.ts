import type {ChannelRecord} from '@/model/channels/types';
import {lookupMimeType} from '@/utils/mime_types';
import type {Chat} from '../chat';
import {getMaxFileBytes} from '../config';
import type {FileRow, UserRow} from '../db';
import {ApiError, invalidParam} from '../errors';
import type {ImageInfo} from '../images';
import {MAX_UPLOADED_BYTES} from '../limits';

export interface NewFile {
    name: string;
    content: Uint8Array;
    /** Derived from the name's extension by default. */
    type?: string;
    /** The size and preview of a picture. Other files have no preview. */
    image?: ImageInfo;
}

/** Throws if the file is too large, or if there is no space left for files and emojis of the user. */
export function assertFileSize({db}: Chat, user: UserRow, size: number): void {
    if (size > getMaxFileBytes(db.config)) {
        throw new ApiError(
            413,
            'api.file.upload_file.too_large.app_error',
            'Unable to upload file. File is too large.',
        );
    }
    const own = [
        ...[...db.files.values()].filter(({user_id}) => user_id === user.id),
        ...[...db.emojis.values()].filter(({creator_id}) => creator_id === user.id),
    ];
    if (own.reduce((sum, {stored}) => sum + stored.content.byteLength, size) > MAX_UPLOADED_BYTES) {
        throw new ApiError(413, 'api.file.upload_file.storage_full.app_error', 'You have no space left for files.');
    }
}

/** Stores an uploaded file, which a new post attaches with `file_ids`. Throws if it is too large. */
export function addFile(
    chat: Chat,
    user: UserRow,
    channel: ChannelRecord,
    {name, content, type, image}: NewFile,
): FileRow {
    assertFileSize(chat, user, content.byteLength);
    const extension = /\.([^.]+)$/.exec(name)?.[1]?.toLowerCase() ?? '';
    const mimeType = type || lookupMimeType(name) || 'application/octet-stream';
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
        mini_preview: image?.miniPreview ?? null,
        create_at: now,
        update_at: now,
        delete_at: 0,
        stored: {content, type: mimeType},
    };
    chat.db.files.set(file.id, file);
    return file;
}

/** Returns the files for a new post. Throws unless its author uploaded them to the channel and no post has them yet. */
export function getFilesForPost(
    {db}: Chat,
    user: UserRow,
    channel: ChannelRecord,
    fileIds: readonly string[],
): FileRow[] {
    return fileIds.map(id => {
        const file = db.files.get(id);
        if (file?.user_id !== user.id || file.channel_id !== channel.id || file.post_id !== '') {
            throw invalidParam('file_ids');
        }
        return file;
    });
}
