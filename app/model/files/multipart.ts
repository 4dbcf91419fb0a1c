import {generateId} from '@/utils/generate_id';
import {encodeHeaderURIStringToUTF8} from './uploads';

interface UploadedFile {
    name: string;
    type: string;
    content: Blob;
}

/**
 * Builds a multipart form with one file in the field "files", without reading the file into memory. `FormData` can't be
 * used, because it doesn't declare the encoding of the file name.
 */
export function buildMultipart(fields: Record<string, string>, {name, type, content}: UploadedFile): Blob {
    const boundary = generateId();
    const begin = (disposition: string) => `--${boundary}\r\nContent-Disposition: form-data; ${disposition}`;
    const texts = Object.entries(fields).map(([field, value]) => `${begin(`name="${field}"`)}\r\n\r\n${value}\r\n`);
    const head = `${begin(`name="files"; filename="${encodeHeaderURIStringToUTF8(name)}"`)}\r\nContent-Type: ${type}`;
    return new Blob([...texts, head, '\r\n\r\n', content, `\r\n--${boundary}--\r\n`], {
        type: `multipart/form-data; boundary=${boundary}`,
    });
}
