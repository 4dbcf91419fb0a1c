import {serveFile} from './file_cache';
import {createTemporaryUrl, saveFile} from './save_file';

const PDF = 'application/pdf';
const PLAIN_TEXT = 'text/plain';

/**
 * The types that open in the browser, with the type to open them as. HTML is missing, as its scripts could use the
 * session, and so are tables, which belong in a spreadsheet app.
 */
const OPENED_AS: Record<string, string | undefined> = {
    'application/json': PLAIN_TEXT,
    [PDF]: PDF,
    'application/xml': PLAIN_TEXT,
    'text/plain': PLAIN_TEXT,
};

/** Programs for Windows still save texts in its old encodings. Read as UTF-8, they have this in place of each "ä". */
const UNREADABLE = '\uFFFD';

/** Every PDF has this near its beginning. */
const PDF_SIGNATURE = '%PDF-';

/** Returns the type to open a file as, or undefined if the browser can't show it. */
async function getShownType(file: File): Promise<string | undefined> {
    const type = OPENED_AS[file.type];
    if (type === PLAIN_TEXT) {
        // The old encodings differ between countries. Most browsers recognise them, and WebKit takes the Western one.
        return (await file.text()).includes(UNREADABLE) ? type : `${type};charset=utf-8`;
    }
    // Without a viewer, browsers would only save the PDF from its new window.
    return type === PDF && !navigator.pdfViewerEnabled ? undefined : type;
}

/** Creates a URL that ends with the file's name, which browsers show. Without a service worker or space, it is random. */
async function createNamedUrl(file: File, id: string): Promise<string> {
    const served = navigator.serviceWorker?.controller && (await serveFile(file, id).catch(() => undefined));
    return served || createTemporaryUrl(file);
}

/**
 * Opens a PDF or text file in a new window. Other files, such as pictures, are saved to the downloads, and so is every
 * file if the browser can't show it or blocks the window. Throws if a PDF is broken.
 */
export async function openFile(file: File, id = ''): Promise<void> {
    if (file.type === PDF && !(await file.slice(0, 1024).text()).includes(PDF_SIGNATURE)) {
        throw new Error('The file is no PDF.');
    }
    const type = await getShownType(file);
    // Browsers block the window if the user's tap was too long ago.
    if (!type || !window.open(await createNamedUrl(new File([file], file.name, {type}), id), '_blank')) {
        saveFile(file);
    }
}
