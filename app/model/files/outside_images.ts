import {getExtension, lookupMimeType} from '@/utils/mime_types';
import type {AnyFile} from './files';

/** As people read an address. One that they got wrong stays as it is. */
function decode(address: string): string {
    try {
        return decodeURI(address);
    } catch {
        return address;
    }
}

/** What an image's address says of its file. */
function nameOf(uri: string): Pick<AnyFile, 'name' | 'extension'> {
    const [path = ''] = uri.split(/[?#]/);
    const name = decode(path.slice(path.lastIndexOf('/') + 1));
    return name.includes('.') ? {name, extension: getExtension(name)} : {name: `${name}.png`, extension: '.png'};
}

/** An image that no server keeps, as the gallery takes it. Its id comes from `generateId`. */
export function outsideImage(uri: string, known: Pick<AnyFile, 'id' | 'post_id' | 'width' | 'height'>): AnyFile {
    const {name = '', extension} = nameOf(uri);
    return {...known, uri, name, extension, mime_type: lookupMimeType(name), has_preview_image: true, size: 0};
}
