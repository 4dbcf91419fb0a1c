/*
 * Checks for each type of file whether `openFile` shows it in a window or saves it. The stubs for
 * the browser's objects write each action to one list, so the final comparison also fails if a
 * file is both opened and saved.
 */
import {expect, it, vi} from 'vitest';
import {openFile} from './file_viewer';

// The single byte 0xe4 isn't valid UTF-8, so that text is expected without a charset.
it.each([
    ['text/plain', 'Beträge', 'opened as text/plain;charset=utf-8'],
    ['text/plain', Uint8Array.of(0xe4), 'opened as text/plain'],
    ['text/csv', 'a;b', 'saved as a.b'],
    ['application/pdf', '%PDF-', 'saved as a.b'],
])('opens or saves a file of the type %s (%s), without a PDF viewer', async (type, content, expected) => {
    vi.useFakeTimers();
    // Uses the blob's type as its URL, so that the result shows the type it was opened with.
    vi.spyOn(URL, 'createObjectURL').mockImplementation(blob => (blob as Blob).type);
    const results: string[] = [];
    const link = {download: '', click: () => results.push(`saved as ${link.download}`)};
    vi.stubGlobal('window', {open: (url: string) => results.push(`opened as ${url}`)});
    vi.stubGlobal('document', {createElement: () => link});
    vi.stubGlobal('navigator', {pdfViewerEnabled: false});
    await openFile(new File([content], 'a.b', {type}));
    expect(results).toEqual([expected]);
});
