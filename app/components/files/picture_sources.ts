import {Client4} from '@/client/client4';
import {type AnyFile, isExternal, isGif} from '@/model/files/files';

/**
 * Returns the source of the small image to show while an image of the server loads, if possible the one that is inlined
 * in the metadata. Other images have none.
 */
export function getThumbnailSource(file: AnyFile): string | undefined {
    const {id, localPath, mime_type: type, mini_preview: miniPreview} = file;
    if (!id || localPath || isExternal(file)) {
        return undefined;
    }
    return miniPreview && type ? `data:${type};base64,${miniPreview}` : Client4.getFileThumbnailUrl(id);
}

/**
 * Returns the source of an image in the gallery: the copy on the device or the `uri`. Files of a draft may have
 * neither. For them, it is the server's preview, or the original of a GIF.
 */
export function getPictureSource(file: AnyFile): string {
    const {id = '', localPath, uri} = file;
    return localPath ?? uri ?? (isGif(file) ? Client4.getFileUrl(id) : Client4.getFilePreviewUrl(id));
}
