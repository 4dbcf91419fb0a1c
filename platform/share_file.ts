import {saveFile} from './save_file';

/** Lets the user share a file with another app. Saves it to the downloads if the device or the browser refuses that. */
export async function shareFile(file: File): Promise<void> {
    if (!globalThis.navigator.canShare?.({files: [file]})) {
        saveFile(file);
        return;
    }
    try {
        await navigator.share({files: [file]});
    } catch (error) {
        // Browsers refuse to share if loading the file has taken more than a few seconds since the user's tap.
        if ((error as DOMException).name === 'NotAllowedError') {
            saveFile(file);
        }
    }
}
