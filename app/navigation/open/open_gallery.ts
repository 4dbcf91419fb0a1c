import {dismissKeyboard} from '@platform/keyboard';
import type {AnyFile} from '@/model/files/files';
import {showModalOverCurrentContext} from '../helpers';

/** Opens the gallery. The screen below stays visible, as an image returns to its place there. */
export function openGalleryAtIndex(index: number, files: AnyFile[]): void {
    dismissKeyboard();
    requestAnimationFrame(() => showModalOverCurrentContext('Gallery', {index, files}));
}
