export interface FormEntry {
    /** Undefined for texts. */
    fileName?: string;
    content: Blob;
}

const CHUNK_BYTES = 2 ** 20;
const MAX_HEADER_BYTES = 2 ** 14;
const END_OF_HEADER = '\r\n\r\n';

/** Decodes each byte to one character, so that indexes in the text and in the file are the same. */
const bytesToText = new TextDecoder('latin1');

async function findAll(text: string, content: Blob): Promise<number[]> {
    const found: number[] = [];
    for (let start = 0; start < content.size; start += CHUNK_BYTES) {
        const bytes = await content.slice(start, start + CHUNK_BYTES + text.length - 1).arrayBuffer();
        const chunk = bytesToText.decode(bytes);
        for (let index = chunk.indexOf(text); index >= 0; index = chunk.indexOf(text, index + 1)) {
            found.push(start + index);
        }
    }
    return found;
}

const ESCAPED: Record<string, string> = {'%22': '"', '%0D': '\r', '%0A': '\n'};

const unescapeName = (name: string) => name.replace(/%(?:22|0D|0A)/g, code => ESCAPED[code] ?? '');

async function readEntry(part: Blob): Promise<FormEntry> {
    const start = await part.slice(0, MAX_HEADER_BYTES).arrayBuffer();
    const headerSize = bytesToText.decode(start).indexOf(END_OF_HEADER);
    const header = new TextDecoder().decode(start.slice(0, headerSize));
    const [, fileName] = /; filename="([^"]*)"/.exec(header) ?? [];
    const [, type] = /^Content-Type: (.*)/im.exec(header) ?? [];
    return {
        fileName: fileName === undefined ? undefined : unescapeName(fileName),
        content: part.slice(headerSize + END_OF_HEADER.length, part.size, type),
    };
}

/**
 * Parses a form of the type "multipart/form-data". Returns no entries for other content. Unlike `Response.formData()`,
 * it doesn't copy the files into memory: each is a slice of the given content.
 */
export async function parseForm(form: Blob): Promise<FormEntry[]> {
    const [delimiter = ''] = (await form.slice(0, 100).text()).split('\r\n');
    if (!delimiter.startsWith('--')) {
        return [];
    }
    const ends = await findAll(`\r\n${delimiter}`, form);
    const starts = [0, ...ends.map(end => end + 2)];
    return Promise.all(
        ends.map((end, index) => readEntry(form.slice((starts[index] ?? 0) + delimiter.length + 2, end))),
    );
}
