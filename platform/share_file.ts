import {saveFile} from './save_file';

/** Lets the user hand a file to another app. Where the device has no way to do so, the file is saved. */
export async function shareFile(file: File): Promise<void> {
    if (!globalThis.navigator.canShare?.({files: [file]})) {
        saveFile(file);
        return;
    }
    try {
        await navigator.share({files: [file]});
    } catch (error) {
        // A tap counts for a few seconds only, which the file may have taken to come.
        if ((error as DOMException).name === 'NotAllowedError') {
            saveFile(file);
        }
    }
}
