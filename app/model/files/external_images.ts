import {getExtension, lookupMimeType} from '@/utils/mime_types';
import type {AnyFile} from './files';

/** Decodes a URL for display. A malformed URL is returned unchanged. */
function decode(address: string): string {
    try {
        return decodeURI(address);
    } catch {
        return address;
    }
}

/** Derives the file name and extension from an image's URL. */
function getNameFromUrl(uri: string): Pick<AnyFile, 'name' | 'extension'> {
    const [path = ''] = uri.split(/[?#]/);
    const name = decode(path.slice(path.lastIndexOf('/') + 1));
    return name.includes('.') ? {name, extension: getExtension(name)} : {name: `${name}.png`, extension: '.png'};
}

/**
 * Builds the gallery's file record for an image from another website. `known.id` must come from `generateId`, because
 * `isExternal` goes by the id.
 */
export function createExternalImage(uri: string, known: Pick<AnyFile, 'id' | 'post_id' | 'width' | 'height'>): AnyFile {
    const {name = '', extension} = getNameFromUrl(uri);
    return {...known, uri, name, extension, mime_type: lookupMimeType(name), has_preview_image: true, size: 0};
}
