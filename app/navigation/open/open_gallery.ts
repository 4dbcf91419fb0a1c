import {dismissKeyboard} from '@platform/keyboard';
import type {AnyFile} from '@/model/files/files';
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
