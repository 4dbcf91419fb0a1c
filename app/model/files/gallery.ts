import {type AnyFile, isGif, isImage, isVideo} from './files';

interface FileUrls {
    getFileUrl: (fileId: string) => string;
    getFilePreviewUrl: (fileId: string) => string;
}

/**
 * Returns the URL of an image. Animated GIFs need the original file; other images use the preview, which every browser
 * can show.
 */
function getImageUrl(file: AnyFile, server: FileUrls): string {
    const {id = '', localPath} = file;
    return localPath ?? (isGif(file) ? server.getFileUrl(id) : server.getFilePreviewUrl(id));
}

/** Splits the files of a post into images, which get a URL, and other files. The gallery shows them in this order. */
export const splitForGallery = (files: readonly AnyFile[], server: FileUrls) => ({
    images: files.filter(isImage).map((file): AnyFile => ({...file, uri: getImageUrl(file, server)})),
    others: files.filter(file => !isImage(file)),
});

/**
 * Returns how the gallery shows a file. Of the kind "other", it shows no content, only a button to open or download it.
 */
export const getGalleryKind = (file: AnyFile = {}): 'image' | 'video' | 'other' =>
    isImage(file) ? 'image' : isVideo(file) ? 'video' : 'other';
