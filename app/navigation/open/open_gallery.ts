import {dismissKeyboard} from '@platform/keyboard';
import {createExternalImage} from '@/model/files/external_images';
import type {AnyFile} from '@/model/files/files';
import {generateId} from '@/utils/generate_id';
import {showModalOverCurrentContext} from '../helpers';
import {Navigation} from '../service';

/**
 * Opens the gallery. The screen below stays visible, as an image returns to its place there, and the channel sidebar
 * stays in use if the gallery opens beside it.
 */
export function openGalleryAtIndex(index: number, files: AnyFile[]): void {
    dismissKeyboard();
    const title = files[index]?.name || {id: 'gallery.open_file' as const};
    const options = {topBar: {title}, modal: {besideMenu: !Navigation.hasModalsOpened()}};
    requestAnimationFrame(() => showModalOverCurrentContext('Gallery', {index, files}, options));
}

/** Opens the gallery for an image from another website. The id must come from `generateId`. */
export const openGallerWithMockFile = (
    uri: string,
    post_id?: string,
    height?: number,
    width?: number,
    id = generateId(),
): void => openGalleryAtIndex(0, [createExternalImage(uri, {id, post_id, width, height})]);
