import {type AnyFile, isGif, isImage, isVideo} from './files';

interface Addresses {
    getFileUrl: (fileId: string) => string;
    getFilePreviewUrl: (fileId: string) => string;
}

/** Only the file itself moves; of other pictures the server has a version that any browser can show. */
function addressOf(file: AnyFile, server: Addresses): string {
    const {id = '', localPath} = file;
    return localPath ?? (isGif(file) ? server.getFileUrl(id) : server.getFilePreviewUrl(id));
}

/** The gallery shows a post's images first, each with the address where it is found, then the other files. */
export const arrangeForGallery = (files: readonly AnyFile[], server: Addresses) => ({
    images: files.filter(isImage).map((file): AnyFile => ({...file, uri: addressOf(file, server)})),
    others: files.filter(file => !isImage(file)),
});

/** What the gallery does with a file: pictures can be zoomed, videos played, and others only handed on. */
export const getGalleryKind = (file: AnyFile = {}): 'image' | 'video' | 'other' =>
    isImage(file) ? 'image' : isVideo(file) ? 'video' : 'other';
