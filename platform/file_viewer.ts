import {lendAddress, saveFile} from './save_file';

const TEXT = 'text/plain;charset=utf-8';

/** What the browser shows by itself, and as what: a page made of a file would have the app's own rights. */
const SHOWN_AS: Record<string, string | undefined> = {
    'application/json': TEXT,
    'application/pdf': 'application/pdf',
    'application/xml': TEXT,
    'text/csv': TEXT,
    'text/plain': TEXT,
};

/** It stands near the beginning of every PDF. */
const PDF_MARK = '%PDF-';

/** Shows a file in a window of its own, or hands it to the device to be opened there. Fails for a broken one. */
export async function openFile(file: File): Promise<void> {
    const type = SHOWN_AS[file.type];
    if (type === 'application/pdf' && !(await file.slice(0, 1024).text()).includes(PDF_MARK)) {
        throw new Error('The file is no PDF.');
    }
    // Browsers open no window when the tap that asked for it is too long ago.
    if (!type || !window.open(lendAddress(new Blob([file], {type})), '_blank')) {
        saveFile(file);
    }
}
