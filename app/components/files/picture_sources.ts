import {Client4} from '@/client/client4';
import {type AnyFile, isExternal, isGif} from '@/model/files/files';

/** What stands in a picture's place until it has come: at best a few bytes that came with the message. */
export function getThumbnailSource(file: AnyFile): string | undefined {
    const {id, localPath, mime_type: type, mini_preview: miniature} = file;
    if (!id || localPath || isExternal(file)) {
        return undefined;
    }
    return miniature && type ? `data:${type};base64,${miniature}` : Client4.getFileThumbnailUrl(id);
}

/** The whole picture. Files of a draft come as the server described them, without an address. */
export function getPictureSource(file: AnyFile): string {
    const {id = '', localPath, uri} = file;
    return localPath ?? uri ?? (isGif(file) ? Client4.getFileUrl(id) : Client4.getFilePreviewUrl(id));
}
