import {createTemporaryUrl, saveFile} from './save_file';

const PLAIN_TEXT = 'text/plain;charset=utf-8';

/**
 * The types that open in the browser, with the type to open them as. HTML is missing, as its scripts could use the
 * session.
 */
const OPENED_AS: Record<string, string | undefined> = {
    'application/json': PLAIN_TEXT,
    'application/pdf': 'application/pdf',
    'application/xml': PLAIN_TEXT,
    'text/csv': PLAIN_TEXT,
    'text/plain': PLAIN_TEXT,
};

/** Every PDF has this near its beginning. */
const PDF_SIGNATURE = '%PDF-';

/**
 * Opens a PDF or text file in a new window. Other files, such as pictures, are saved to the downloads, and so is every
 * file if the browser blocks the window. Throws if a PDF is broken.
 */
export async function openFile(file: File): Promise<void> {
    const type = OPENED_AS[file.type];
    if (type === 'application/pdf' && !(await file.slice(0, 1024).text()).includes(PDF_SIGNATURE)) {
        throw new Error('The file is no PDF.');
    }
    // Browsers block the window if the user's tap was too long ago.
    if (!type || !window.open(createTemporaryUrl(new Blob([file], {type})), '_blank')) {
        saveFile(file);
    }
}
