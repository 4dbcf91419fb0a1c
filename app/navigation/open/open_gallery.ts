import {dismissKeyboard} from '@platform/keyboard';
import type {AnyFile} from '@/model/files/files';
import {showModalOverCurrentContext} from '../helpers';

/** Shows files on the whole screen, one of them first. What lies below stays there, for pictures to return to. */
export function openGalleryAtIndex(index: number, files: AnyFile[]): void {
    dismissKeyboard();
    requestAnimationFrame(() => showModalOverCurrentContext('Gallery', {index, files}));
}
